using Engine;

/// <summary>Sends the hero into the modes that are one fight with one boss. N goes on to the next, K fells the boss.</summary>
public sealed class LoneBossTryout : Tryout
{
    public required Text modeName;

    /// <summary>Of those modes, the one that it begins with.</summary>
    public int first;

    protected override void Created()
    {
        On("next mode", Key.N, () =>
        {
            first++;
            Begin();
        });
        On("fell foes", Key.K, () => GameManager.Instance?.CurrentRoom?.KillAllEnemies());
    }

    protected override void Started() => Begin();

    void Begin()
    {
        SpecialMapRegistry.Entry[] maps = [.. StageManager.Instance?.specialMapRegistry?.entries.Where(map => map.tags.Contains(SpecialMapTag.SingleBoss)) ?? []];
        if (maps.Length == 0 || GameManager.Instance is not { onTransition: false }) return;
        GameModeType mode = maps[first % maps.Length].gameMode;
        modeName.Value = mode.ToString();
        BorderBlockadeService.PendingRun = mode == GameModeType.BorderBlockade ? new() { config = Game.Of<Content>().All<BorderBlockadeSeasonConfig>().First() } : null;
        StageEntry.Begin(mode);
    }
}
