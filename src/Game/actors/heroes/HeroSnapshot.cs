using System.Reflection;

/// <summary>
/// Takes over what the server tells of all heroes at once: their progress, their fragments, and the skin tickets. What
/// the player has chosen on this device stays.
/// </summary>
public static class HeroSnapshot
{
    /// <summary>The fields of the server's record that hold fragments. They are named after their items.</summary>
    public static IReadOnlyList<(ItemIDType Item, FieldInfo Field)> Fragments { get; } =
    [
        .. typeof(CharacterFragmentSnapshotFb)
            .GetFields()
            .Select(static field => (Enum.Parse<ItemIDType>(field.Name, ignoreCase: true), field)),
    ];

    public static bool IsFragment(ItemIDType item) => AccountItems.Of(item)?.Place == ItemPlace.Heroes;

    /// <param name="fragments">Null when the server hasn't told them. So are the next two.</param>
    public static void Apply(
        SaveLoadDataManager save,
        CharacterFragmentSnapshotFb? fragments,
        IReadOnlyList<CharacterProgressEntryFb>? heroes,
        int? skinTicket,
        bool isSaved
    )
    {
        if (skinTicket is { } tickets && tickets != save.Server.skinTicket)
        {
            save.Server.skinTicket = Math.Max(0, tickets);
            ItemManager.Instance.NotifyItemCountChanged(ItemIDType.SkinTicket, save.Server.skinTicket);
        }
        if (heroes is not null)
            save.Server.characterProgress = ProgressOf(heroes);
        if (fragments is not null)
            SetFragments(save.Server, fragments);
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        if (isSaved)
            save.SaveAccountSoon();
    }

    static List<CharacterProgressSave> ProgressOf(IReadOnlyList<CharacterProgressEntryFb> heroes) =>
        [
            .. heroes
                .Where(static hero => HeroRecords.IsHero((PlayerType)hero.type))
                .Select(static hero => new CharacterProgressSave
                {
                    type = (PlayerType)hero.type,
                    isUnlocked = hero.isUnlocked,
                    breakthroughLevel = Math.Max(0, hero.breakthroughLevel),
                    unlockedSkinIndices = HeroRecords.CleanSkins(hero.unlockedSkinIndices ?? []),
                }),
        ];

    /// <summary>Writes all of them before it tells any listener, who may look at the others too.</summary>
    static void SetFragments(ServerAuthorityData server, CharacterFragmentSnapshotFb fragments)
    {
        foreach ((ItemIDType item, FieldInfo field) in Fragments)
            AccountItems.TrySetCount(server, item, (int)field.GetValue(fragments)!); // All are counts.
        ItemManager items = ItemManager.Instance;
        foreach ((ItemIDType item, _) in Fragments)
            items.NotifyItemCountChanged(item, items.GetItemCount(item));
    }
}
