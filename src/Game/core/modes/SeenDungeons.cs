/// <summary>Which special dungeons the player has seen to be open since the game was started.</summary>
public sealed class SeenDungeons
{
    readonly HashSet<GameModeType> _seen = [];

    /// <summary>Those that are new to the player when they open. Other modes tell of themselves elsewhere.</summary>
    public static IEnumerable<GameModeType> All => SpecialMode.All.OfType<LevelMode>().Select(static mode => mode.Type);

    public bool HasNew(IEnumerable<GameModeType> open) => open.Any(mode => !_seen.Contains(mode));

    public void See(IEnumerable<GameModeType> open) => _seen.UnionWith(open);

    /// <summary>For callers that know only these three.</summary>
    public static IEnumerable<GameModeType> Of(bool hasClassic, bool hasGoldenGhoul, bool hasStardust)
    {
        if (hasClassic)
            yield return GameModeType.Classic;
        if (hasGoldenGhoul)
            yield return GameModeType.GoldenGhoul;
        if (hasStardust)
            yield return GameModeType.Stardust;
    }
}
