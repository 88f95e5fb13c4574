using System.Reflection;

/// <summary>
/// All heroes, their fragments and the skin tickets at once, as the server tells them. What the player has chosen on
/// this device stays.
/// </summary>
public static class HeroSnapshot
{
    /// <summary>In the order in which they are told. Fields are named after items.</summary>
    public static IReadOnlyList<(ItemIDType Item, FieldInfo Field)> Fragments { get; } =
    [
        .. typeof(CharacterFragmentSnapshotFb)
            .GetFields()
            .Select(static field => (Enum.Parse<ItemIDType>(field.Name, ignoreCase: true), field)),
    ];

    public static bool IsFragment(ItemIDType item) => AccountItems.Of(item)?.Place == ItemPlace.Heroes;

    /// <param name="fragments">Null, as the others, when they weren't told.</param>
    public static void Apply(
        SaveLoadDataManager save,
        CharacterFragmentSnapshotFb? fragments,
        IReadOnlyList<CharacterProgressEntryFb>? heroes,
        int? skinTicket,
        bool isSaved
    )
    {
        ItemManager items = ItemManager.Instance;
        if (skinTicket is { } tickets && tickets != save.Server.skinTicket)
        {
            save.Server.skinTicket = Math.Max(0, tickets);
            items.NotifyItemCountChanged(ItemIDType.SkinTicket, save.Server.skinTicket);
        }
        if (heroes is not null)
            save.Server.characterProgress =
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
        // All are written before anybody looks at one.
        if (fragments is not null)
        {
            foreach ((ItemIDType item, FieldInfo field) in Fragments)
                AccountItems.TrySetCount(save.Server, item, (int)field.GetValue(fragments)!); // All are counts.
            foreach ((ItemIDType item, _) in Fragments)
                items.NotifyItemCountChanged(item, items.GetItemCount(item));
        }
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        if (isSaved)
            save.SaveAccountSoon();
    }
}
