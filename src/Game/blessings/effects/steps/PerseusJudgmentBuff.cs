using System.Numerics;
using Engine;

public sealed class PerseusJudgmentBuff : BlessBuff
{
    /// <summary>In cells.</summary>
    public required int range;

    /// <summary>The grade of the poison, and of being turned to stone.</summary>
    public required int conditionGrade;

    /// <summary>The head for each direction. The one for the side looks left, and is mirrored to look right.</summary>
    public required Template gorgonUp,
        gorgonDown,
        gorgonSide;
    public required Template snakeEye;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActivePerseusJudgmentEffect(player, instance, this);
}

/// <summary>
/// With each step a gorgon's head looks ahead. Enemies in its line of sight that face the hero are poisoned, and may
/// turn to stone for a moment.
/// </summary>
public sealed class ActivePerseusJudgmentEffect(Player player, BlessInstance instance, PerseusJudgmentBuff buff)
    : BlessingEffect(player, instance)
{
    const float EyeHeight = 0.7f,
        HeadDistance = 0.65f;

    float _stunChance;
    int _mostTargets;

    protected override void Begin() =>
        OnArrival(reached =>
        {
            if (Hero.PrevGrid is { } left && DirectionOf(reached.pos - left.pos) is { } way)
                FireOnStep(() => Look(way));
        });

    protected override void RecalculateStats()
    {
        _stunChance = ValueOf(BlessTag.Chance);
        _mostTargets = CountOf(BlessTag.Scale);
    }

    void Look(Direction way)
    {
        int affected = 0;
        bool hasStunned = false;
        for (int far = 1; far <= buff.range && affected < _mostTargets; far++)
        {
            if (GridQuery.GetLocalDirectionalGrid(Hero.ThisGrid, new(0, far), way) is not { } cell || IsWall(cell))
                break;
            if (cell.GridEntity is not Enemy { IsDie: false, IsDisciple: false } enemy || !LooksBack(enemy, way))
                continue;
            affected++;
            FlashIcon();
            enemy.ConditionHandler.AddEffect(StatusType.Poison, buff.conditionGrade, Hero, this);
            ShowHead(way);
            hasStunned |= MaybeStun(enemy);
        }
        if (!hasStunned)
            return;
        ShowHead(way);
        FlashIcon();
    }

    /// <summary>An enemy that is still poisoned isn't affected again.</summary>
    static bool LooksBack(Enemy enemy, Direction way) =>
        enemy.Direction == Character.GetOppositeDirection(way) && !enemy.ConditionHandler.HasStatus(StatusType.Poison);

    bool MaybeStun(Enemy enemy)
    {
        if (enemy.Object.GetInParents<EnemyBoss>() is not null || !Rolls(_stunChance))
            return false;
        enemy.ConditionHandler.AddEffect(StatusType.Stun, buff.conditionGrade, Hero, this);
        Pool.Get(buff.snakeEye, enemy.Object.Position + new Vector2(0, EyeHeight));
        return true;
    }

    void ShowHead(Direction way)
    {
        Vector3 ahead = HeadDistance * (DirUtil.DirectionToVector3(way) + Vector3.UnitY);
        Template head = way switch
        {
            Direction.Up => buff.gorgonUp,
            Direction.Down => buff.gorgonDown,
            _ => buff.gorgonSide,
        };
        SceneObject seen = Pool.Get(head, Hero.Object.Position + new Vector2(ahead.X, ahead.Y));
        seen.NeedInChildren<Sprite>().mirror = way == Direction.Right;
    }

    static bool IsWall(Grid cell) =>
        cell.CheckTileState(MovementType.Ground).Result
            is TileCheckResult.BlockedByImpassable
                or TileCheckResult.BlockedByAttackBreakable
                or TileCheckResult.BlockedByUnbreakable
                or TileCheckResult.BlockedByInteract
                or TileCheckResult.EmptyHole;

    /// <summary>Null for jumps, dashes and diagonal steps.</summary>
    static Direction? DirectionOf(Vector2Int step) =>
        (step.x, step.y) switch
        {
            (0, 1) => Direction.Up,
            (0, -1) => Direction.Down,
            (-1, 0) => Direction.Left,
            (1, 0) => Direction.Right,
            _ => null,
        };
}
