namespace OutGame.Backend;

public static partial class RewardSettlement
{
    /// <summary>A reward, as an answer of the server tells it.</summary>
    /// <param name="Channel">Where it was put.</param>
    /// <param name="FinalCount">How many there are now; below zero when it isn't told.</param>
    public readonly record struct Entry(string ItemId, int Count, string Channel, int FinalCount)
    {
        public bool HasFinalCount => FinalCount >= 0;

        /// <summary>How many there are of it now, told without a reward of its own.</summary>
        /// <param name="now">Below zero when it isn't told.</param>
        /// <param name="given">Of those.</param>
        public static Entry Of(ItemIDType item, long now, int given = 0) =>
            AccountItems.Of(item) is { } known
                ? new(known.Name, given, known.Channel, (int)Math.Clamp(now, -1, int.MaxValue))
                : throw new ArgumentException($"No account has {item}.");

        /// <summary>However the server writes it.</summary>
        public string Place => Channel.Trim().ToLowerInvariant();

        /// <summary>As it is called there; null for what it can't place.</summary>
        internal string? Name =>
            Place switch
            {
                "wallet" => AccountItems.Find(ItemId, ItemPlace.Wallet)?.Name,
                "walletkey" => AccountItems.Find(ItemId, ItemPlace.Keys)?.Name,
                "persistent" => AccountItems.Find(ItemId, ItemPlace.Collection)?.Name,
                _ => BagItem?.ToString(),
            };

        /// <summary>As above.</summary>
        internal string? Barrier =>
            Name is not { } name
                ? null
                : Place switch
                {
                    "wallet" => WalletBarrierKey(name),
                    "walletkey" => KeyBarrierKey(name),
                    "persistent" => PersistentBarrierKey(name),
                    _ => BagItem is { } item ? PersistentItemManager.BarrierOf(item) : null,
                };

        /// <summary>
        /// Null for what doesn't lie in the account's bag. Chocolates that must be eaten in time are counted by their
        /// batches.
        /// </summary>
        internal ItemIDType? BagItem =>
            Place switch
            {
                "character" => AccountItems.Find(ItemId, ItemPlace.Heroes)?.Item,
                "characterskinticket" => ItemIDType.SkinTicket,
                "inventory"
                    when !CommonRewardDescriptor.TryParse(ItemId, out CommonRewardDescriptor common)
                        || common.Place == ItemPlace.Bag => AccountItems.ItemOf(ItemId)
                    is { } item
                        and not ItemIDType.TimedChocolate
                    ? item
                    : null,
                _ => null,
            };

        public Domain Domain =>
            Place switch
            {
                "wallet" => Domain.Wallet,
                "walletkey" => Domain.Keys,
                "walletsatiety" => Domain.Satiety,
                "persistent" => Domain.Persistent,
                "character" or "characterskinticket" => Domain.Character,
                "inventory" => Domain.Inventory,
                "stone" => Domain.Stone,
                _ when AccountItems.Find(ItemId, ItemPlace.Wallet) is not null => Domain.Wallet,
                _ when AccountItems.Find(ItemId, ItemPlace.Keys) is not null => Domain.Keys,
                _ when AccountItems.Find(ItemId, ItemPlace.Heroes) is not null => Domain.Character,
                _ => ReplayRecoveryDomains,
            };
    }
}
