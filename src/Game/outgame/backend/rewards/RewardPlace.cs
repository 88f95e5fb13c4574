using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>A place where rewards are kept.</summary>
/// <param name="Read">Reads its counts from the server. False without an answer.</param>
/// <param name="Names">How the server's answers name it. Some tell a part of it by another name.</param>
sealed record RewardPlace(Domain Domain, Func<Task<bool>> Read, params IReadOnlyList<string> Names)
{
    /// <summary>In the order in which they are read.</summary>
    public static IReadOnlyList<RewardPlace> All { get; } =
    [
        new(Domain.Wallet, static () => UserCurrencyManager.Instance.Currencies.Read(), "wallet"),
        new(Domain.Keys, static () => UserCurrencyManager.Instance.Keys.Read(), "walletkey"),
        new(Domain.Satiety, static () => UserCurrencyManager.Instance.Stamina.Read(), "walletsatiety"),
        new(
            Domain.Persistent,
            static () => KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true),
            "persistent"
        ),
        new(Domain.Character, static () => HeroAnswers.Read(forceRefresh: true), "character", "characterskinticket"),
        new(
            Domain.Inventory,
            static () => PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true),
            "inventory"
        ),
        new(Domain.Stone, ReadStones, "stone"),
        new(Domain.Equipment, static () => EquipmentManager.Instance.Read()),
        new(Domain.Owed, UnsettledEntries.Owed),
    ];

    /// <summary>Null for several places, or none.</summary>
    public static RewardPlace? Of(Domain domain) => All.FirstOrDefault(place => place.Domain == domain);

    public static RewardPlace? Find(string name) => All.FirstOrDefault(place => place.Names.Contains(name));

    static async Task<bool> ReadStones()
    {
        await StoneManager.Instance.SyncFromServerAsync(markNewInventoryPin: false);
        return true;
    }
}
