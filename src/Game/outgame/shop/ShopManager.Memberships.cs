using Engine;

/// <summary>Memberships: until when they last, in seconds since 1970, and what follows from that.</summary>
public partial class ShopManager
{
    public const long PermanentMembershipExpiry = MembershipTimes.ForEver;

    // 0 for none.
    public long MembershipAdRemovalExpiresAt => Members.EndOf(Membership.AdRemoval);
    public long MembershipFullnessExpiresAt => Members.EndOf(Membership.Fullness);
    public long MembershipGoldenGoblinExpiresAt => Members.EndOf(Membership.GoldenGoblin);
    public long MembershipMiningExpiresAt => Members.EndOf(Membership.Mining);

    public long? FullnessExpiresAt => NullIfZero(Members.EndOf(Membership.Fullness));
    public long? GoldenGoblinExpiresAt => NullIfZero(Members.EndOf(Membership.GoldenGoblin));
    public long? MiningExpiresAt => NullIfZero(Members.EndOf(Membership.Mining));

    public bool IsAdRemovalActive => Members.Has(Membership.AdRemoval);
    public bool IsFullnessActive => Members.Has(Membership.Fullness);

    /// <summary>Whether the player has the membership that raises rewards.</summary>
    public bool IsGoldenGoblinActive => Members.Has(Membership.GoldenGoblin);
    public bool IsMiningActive => Members.Has(Membership.Mining);

    public static bool IsMembershipActive(long expiresAt) => MembershipTimes.IsActive(expiresAt);

    /// <summary>Takes the ends of memberships. One that isn't given stays as it is.</summary>
    public void ApplyMembershipCache(long? adRemoval, long? fullness, long? goldenGoblin, long? mining) =>
        Members.Take([
            (Membership.AdRemoval, adRemoval),
            (Membership.Fullness, fullness),
            (Membership.GoldenGoblin, goldenGoblin),
            (Membership.Mining, mining),
        ]);

    /// <summary>Begins a membership right after the store has sold it.</summary>
    public void OnMembershipPurchased(string productId) => Members.Buy(productId);

    /// <param name="force">False takes an answer of the last minute.</param>
    public Task SyncMembershipFromCloudAsync(bool force) => Members.Read(force);

    /// <summary>How long a membership still lasts, in words; empty for none.</summary>
    public static string FormatRemainingDays(long? expiresAtUnix)
    {
        if (expiresAtUnix is not { } end)
            return "";
        if (!IsMembershipActive(end))
            return Game.Of<Texts>().Get("membership.expired");
        if (MembershipTimes.IsForEver(end))
            return Game.Of<Texts>().Get("membership.for_ever");
        if (MembershipTimes.DaysLeft(end) is > 0 and var days)
            return Game.Of<Texts>().Format("time.left", new TimeLeft(days * DailyResetPolicy.DayMs));
        string last = DateTimeOffset.FromUnixTimeSeconds(end).UtcDateTime.ToString("d", Texts.Writing);
        return Game.Of<Texts>().Format("membership.ends", last);
    }

    static long? NullIfZero(long expiresAt) => expiresAt > 0 ? expiresAt : null;
}
