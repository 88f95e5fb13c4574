using Engine;

/// <summary>What a hero is made from.</summary>
static class HeroTemplates
{
    /// <summary>
    /// If the player hasn't won the skin, the hero has his first look. Null when there is no such hero.
    /// </summary>
    /// <param name="requestedSkin">-1 for the one that the player chose.</param>
    public static Template? Of(PlayerType type, int requestedSkin)
    {
        if (DataManager.Instance.PlayerDB.GetPlayerByType(type) is not { } hero)
            return null;
        if (GameManager.Instance.TryGetCharacterPracticeSkinIndex(type, out int tried))
            return hero.GetSkinPrefab(tried);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        int skin =
            requestedSkin >= 0 ? requestedSkin
            : BorderBlockadePartyRuntime.TryGetActiveSkinIndex(out int ofParty) ? ofParty
            : save.GetLocalSelectedSkinIndex(type);
        bool isWon = skin < hero.GetSkinCount() && save.GetCharacterProgress(type).unlockedSkinIndices.Contains(skin);
        return hero.GetSkinPrefab(isWon ? skin : 0);
    }

    // The heroes of galleries don't come from the pool.
    public static bool IsMadeFrom(Player hero, Template template) =>
        hero.Object.Get<PoolKeyHolder>()?.PrefabKey == template;
}
