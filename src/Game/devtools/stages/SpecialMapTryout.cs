using Engine;

/// <summary>
/// Sends the hero into the special modes. N goes on to the next, K fells all foes, M lays a summoning mark before the
/// hero, and B says that all waves are over.
/// </summary>
public sealed class SpecialMapTryout : Tryout
{
    public required Text mapName;
    public required Template mark;

    /// <summary>Which of the modes comes first, counted from 0.</summary>
    public int first;

    GameModeType[] _modes = [];
    int _mode;

    protected override void Created()
    {
        // The old challenge has stages in place of a special map.
        _modes =
        [
            .. StageManager.Instance.specialMapRegistry.entries.Select(static map => map.gameMode),
            GameModeType.Classic,
        ];
        On("next mode", Key.N, () => Begin(_mode + 1));
        On("fell foes", Key.K, () => GameManager.Instance.CurrentRoom?.KillAllEnemies());
        On("summoning mark", Key.M, LayMark);
        On("waves are over", Key.B, () => WaveModeManager.Instance.SetState(WaveModeManager.WaveState.BossPortalReady));
    }

    protected override void Started() => Begin(first);

    void Begin(int mode)
    {
        if (GameManager.Instance.onTransition)
            return;
        _mode = mode % _modes.Length;
        mapName.Value = _modes[_mode].ToString();
        StageEntry.Build(_modes[_mode]);
    }

    void LayMark()
    {
        if (
            GameManager.Instance.ActivePlayer is not { ThisGrid: { } cell } hero
            || GridRepository.Instance.GetGridInDirection(cell, hero.Direction) is not { IsWalkable: true } before
        )
            return;
        var made = Pool.Get(mark, new(before.x, before.y)).Need<EnemySummonSpawner>();
        if (!made.Initialize(before))
            Pool.Return(made.Object);
    }
}
