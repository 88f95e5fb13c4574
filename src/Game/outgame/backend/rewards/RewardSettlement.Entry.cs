namespace OutGame.Backend;

public static partial class RewardSettlement
{
    /// <summary>A reward in an answer of the server.</summary>
    /// <param name="Channel">The place where it is kept.</param>
    /// <param name="FinalCount">How many the player owns now; below zero if the answer doesn't tell.</param>
    public readonly record struct Entry(string ItemId, int Count, string Channel = "", int FinalCount = -1)
    {
        public bool HasFinalCount => FinalCount >= 0;

        /// <summary>
        /// What to read if the count is in doubt. If the answer doesn't name the place, the item does; if that is
        /// unknown too, it may be anywhere.
        /// </summary>
        public Domain Domain =>
            RewardPlace.Find(Place) is { } told ? told.Domain
            : AccountItems.Find(ItemId, ItemPlace.Wallet) is not null ? Domain.Wallet
            : AccountItems.Find(ItemId, ItemPlace.Keys) is not null ? Domain.Keys
            : AccountItems.Find(ItemId, ItemPlace.Heroes) is not null ? Domain.Character
            : ReplayRecoveryDomains;

        /// <summary>
        /// Where the save counts the reward. Null if it has no such count, as for stones, or if the item is unknown.
        /// </summary>
        internal CountedReward? Counted =>
            Place switch
            {
                "wallet" => Find(ItemPlace.Wallet, WalletBarrierKey),
                "walletkey" => Find(ItemPlace.Keys, KeyBarrierKey),
                "persistent" => Find(ItemPlace.Collection, PersistentBarrierKey),
                "character" => InBag(AccountItems.Find(ItemId, ItemPlace.Heroes)?.Item),
                "characterskinticket" => InBag(ItemIDType.SkinTicket),
                "inventory"
                    when !CommonRewardDescriptor.TryParse(ItemId, out CommonRewardDescriptor common)
                        || common.Place == ItemPlace.Bag => InBag(AccountItems.ItemOf(ItemId)),
                _ => null,
            };

        internal string Place => Channel.Trim().ToLowerInvariant();

        /// <summary>Makes an entry for an answer that tells a count in a field of its own.</summary>
        /// <param name="now">How many the player owns now; below zero if the answer doesn't tell.</param>
        /// <param name="given">How many of them he was just given.</param>
        public static Entry Of(ItemIDType item, long now, int given = 0) =>
            AccountItems.Of(item) is { } known
                ? new(known.Name, given, known.Channel, (int)Math.Clamp(now, -1, int.MaxValue))
                : throw new ArgumentException($"No account has {item}.");

        CountedReward? Find(ItemPlace place, Func<string, string> barrierOf) =>
            AccountItems.Find(ItemId, place) is { } known
                ? new(known.Item, place, known.Name, barrierOf(known.Name))
                : null;

        /// <summary>
        /// Null for chocolates that expire, since <see cref="TimedChocolates"/> counts them in batches.
        /// </summary>
        static CountedReward? InBag(ItemIDType? item) =>
            item is { } known and not ItemIDType.TimedChocolate
                ? new(known, ItemPlace.Bag, $"{known}", PersistentItemManager.BarrierOf(known))
                : null;
    }

    /// <summary>How the game counts a reward.</summary>
    /// <param name="Name">Its name in <see cref="UntoldChanges"/>.</param>
    /// <param name="Barrier">Its key in <see cref="ReadBarriers"/>.</param>
    internal sealed record CountedReward(ItemIDType Item, ItemPlace Place, string Name, string Barrier);
}
