namespace Server;

/// <summary>When an offer was made, first seen, and ends. All in milliseconds since 1970; 0 for not yet.</summary>
sealed class OfferTime
{
    public long since,
        firstSeen,
        end;

    /// <summary>Whether no more can be bought. That is also so for a package that the content no longer has.</summary>
    public static bool IsBought(Account account, string package) =>
        account.Content.Find<StorePackage>(package) is not { } known || PackageCounts.LeftOf(account, known) == 0;

    public bool HasEnded(Account account) => end > 0 && account.NowMs >= end;

    public IapLimitedOfferStateFb Tell(Account account, string package)
    {
        bool isBought = IsBought(account, package),
            isNew = firstSeen == 0 && !isBought;
        return new()
        {
            PackageId = package,
            Status = Status(),
            Eligible = true,
            ShowNew = isNew,
            FirstSeenAt = firstSeen,
            ExpiresAt = end,
            RemainingMs = Math.Max(0, end - account.NowMs),
            PurchasedCount = isBought ? 1 : 0,
            LimitCount = 1,
        };

        string Status()
        {
            if (isBought)
                return LimitedOfferStatus.Purchased;
            if (isNew)
                return LimitedOfferStatus.New;
            return HasEnded(account) ? LimitedOfferStatus.Expired : LimitedOfferStatus.Active;
        }
    }
}
