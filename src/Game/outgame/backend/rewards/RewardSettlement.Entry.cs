using System.Collections.Frozen;

namespace OutGame.Backend;

public static partial class RewardSettlement
{
    /// <summary>The names that the server's answers have for the places.</summary>
    static readonly FrozenDictionary<string, Domain> _places = new Dictionary<string, Domain>
    {
        ["wallet"] = Domain.Wallet,
        ["walletkey"] = Domain.Keys,
        ["walletsatiety"] = Domain.Satiety,
        ["persistent"] = Domain.Persistent,
        ["character"] = Domain.Character,
        ["characterskinticket"] = Domain.Character,
        ["inventory"] = Domain.Inventory,
        ["stone"] = Domain.Stone,
    }.ToFrozenDictionary();

    /// <summary>A reward, as an answer of the server tells it.</summary>
    /// <param name="Channel">The place where it was put.</param>
    /// <param name="FinalCount">How many there are now; below zero when it isn't told.</param>
    public readonly record struct Entry(string ItemId, int Count, string Channel, int FinalCount)
    {
        public bool HasFinalCount => FinalCount >= 0;

        public Domain Domain =>
            _places.TryGetValue(Place, out Domain told) ? told
            : AccountItems.Find(ItemId, ItemPlace.Wallet) is not null ? Domain.Wallet
            : AccountItems.Find(ItemId, ItemPlace.Keys) is not null ? Domain.Keys
            : AccountItems.Find(ItemId, ItemPlace.Heroes) is not null ? Domain.Character
            : ReplayRecoveryDomains;

        /// <summary>
        /// Null for a reward without a single count, such as a stone, or one that its place doesn't know.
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

        /// <summary>Makes an entry from an answer that only tells a count.</summary>
        /// <param name="now">How many there are now; below zero when that isn't told.</param>
        /// <param name="given">How many of them were given just now.</param>
        public static Entry Of(ItemIDType item, long now, int given = 0) =>
            AccountItems.Of(item) is { } known
                ? new(known.Name, given, known.Channel, (int)Math.Clamp(now, -1, int.MaxValue))
                : throw new ArgumentException($"No account has {item}.");

        CountedReward? Find(ItemPlace place, Func<string, string> barrierOf) =>
            AccountItems.Find(ItemId, place) is { } known
                ? new(known.Item, place, known.Name, barrierOf(known.Name))
                : null;

        /// <summary>Chocolates that must be eaten in time are counted by their batches.</summary>
        static CountedReward? InBag(ItemIDType? item) =>
            item is { } known and not ItemIDType.TimedChocolate
                ? new(known, ItemPlace.Bag, $"{known}", PersistentItemManager.BarrierOf(known))
                : null;
    }

    /// <summary>A reward that the game counts.</summary>
    /// <param name="Name">Its name in <see cref="UntoldChanges"/>.</param>
    /// <param name="Barrier">Its key in <see cref="ReadBarriers"/>.</param>
    internal sealed record CountedReward(ItemIDType Item, ItemPlace Place, string Name, string Barrier);
}
