using System.Numerics;
using Engine;

/// <summary>
/// A box that never breaks. A normal blow of the hero pushes it one cell away from him, if that cell is free and
/// doesn't lie before a way out.
/// </summary>
public sealed class SokobanBox : GridFeature
{
    /// <summary>Seconds of one push.</summary>
    public float moveDuration = 0.15f;

    // A wave of hits may touch the box several times, but pushes it only once. Each attack counts its own waves.
    readonly HashSet<(SceneObject Attacker, AttackData? Attack, int Wave)> _receivedWaves = [];

    // Where the box was when its room was switched off, and in which life.
    Grid? _left;
    int _life;

    public override BreakType FeatureBreakType => BreakType.AttackBreakable;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        _receivedWaves.Clear();
        ShowOnCell();
        SokobanGoal.RefreshAt(newGrid);
        return true;
    }

    public override bool PushMoveTo(Grid? targetGrid, float duration)
    {
        Grid? from = ThisGrid;
        if (LiesBeforeWayOut(targetGrid) || !base.PushMoveTo(targetGrid, duration))
            return false;
        SokobanGoal.RefreshAt(from);
        SokobanGoal.RefreshAt(targetGrid);
        return true;
    }

    public override bool GridClear()
    {
        Grid? from = ThisGrid;
        base.GridClear();
        SokobanGoal.RefreshAt(from);
        return true;
    }

    public override DamageTaken TakeDamage(DamageInfo info)
    {
        if (info.IsFromTrap || info.Attacker?.Get<Player>() is not { } hero)
            return default;
        if (!hero.IsNormalAttackData(info.AttackData) || hero.IsSkillAttackData(info.AttackData))
            return default;
        if (info.HitWaveSerial <= 0 || _receivedWaves.Add((hero.Object, info.AttackData, info.HitWaveSerial)))
            TryPush(info.IncomingDirection);
        return default;
    }

    /// <summary>Pushes the box along the longer part of the direction. An exact diagonal goes up or down.</summary>
    public bool TryPush(Vector3 incoming)
    {
        if (ThisGrid is not { } from)
            return false;
        if (incoming.X * incoming.X + incoming.Y * incoming.Y < 0.0001f)
            return false;
        Vector2Int step =
            Math.Abs(incoming.X) > Math.Abs(incoming.Y)
                ? new(incoming.X < 0 ? -1 : 1, 0)
                : new(0, incoming.Y < 0 ? -1 : 1);
        return PushMoveTo(GridRepository.Instance.GetGridAt(from.pos + step), moveDuration);
    }

    public override void BreakObstacle() { }

    /// <summary>
    /// A room is switched off while nobody is in it. When it is on again, the box takes its old cell back. A box that
    /// comes from the pool gets a new cell instead.
    /// </summary>
    protected override void Enabled()
    {
        if (_left is not { } cell || _life != Life || !SetGrid(cell))
            return;
        ShowOnCell();
        SokobanGoal.RefreshAt(cell);
    }

    protected override void Disabled()
    {
        _left = ThisGrid;
        _life = Life;
        GridClear();
    }

    /// <summary>Two boxes side by side there could never be moved again, and the hero would be shut in.</summary>
    static bool LiesBeforeWayOut(Grid? cell)
    {
        if (cell is null)
            return false;
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(cell.pos + side) is { IsDoorway: true })
                return true;
        return false;
    }

    /// <summary>The room may have been left in the middle of a push.</summary>
    void ShowOnCell() => Object.Position = new(Vector3Pos.X, Vector3Pos.Y);
}
