using Engine;

/// <summary>Pays for a special mode and enters it, for developers and for bots.</summary>
public static class ModeTrial
{
    /// <summary>All modes with a map of their own, and the old challenge.</summary>
    public static IEnumerable<GameModeType> Modes =>
        StageManager.Instance.specialMapRegistry.Entries.Select(map => map.gameMode).Prepend(GameModeType.Classic);

    /// <summary>The price in keys; 0 for modes that the server isn't paid for.</summary>
    public static int PriceOf(GameModeType mode, int multiplier) => WishFor(mode, level: 1, multiplier).Price.Keys;

    /// <returns>False if it failed. A message has told the player why.</returns>
    public static Task<bool> Enter(GameModeType mode, int level, int multiplier) =>
        Game.Own<ModeEntryFlow>().Enter(WishFor(mode, level, multiplier) with { LayOut = () => LayOut(mode) });

    /// <summary>A raid is free here, since its own window pays for it.</summary>
    static ModeEntryWish WishFor(GameModeType mode, int level, int multiplier) =>
        new(
            SpecialMode.Of(mode) is KeyMode ? EventModeData.ModeBannerEntry.Of(mode) : new() { mode = mode },
            level,
            multiplier
        );

    static bool LayOut(GameModeType mode)
    {
        if (mode == GameModeType.Classic)
            StageManager.Instance.Segments.Prepare(forceReset: true);
        StageEntry.ChooseFirst(mode);
        BorderBlockadeService.Instance.PendingRun?.party.AddRange(
            SaveLoadDataManager
                .Instance.Server.characterProgress.Where(static hero => hero.isUnlocked)
                .Take(RaidRules.PartySize)
                .Select(static hero => hero.type)
        );
        return true;
    }
}
