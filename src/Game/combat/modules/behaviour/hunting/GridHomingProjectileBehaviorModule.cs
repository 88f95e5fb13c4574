using System.Numerics;
using Engine;

/// <summary>
/// Runs from cell to cell after the nearest enemy, around everything in its way. Without an enemy it patrols.
/// </summary>
public sealed class GridHomingProjectileBehaviorModule : BaseBehaviorModule
{
    const float CenterArriveThreshold = 0.02f;

    public bool rotateToDirection = true;

    /// <summary>For things with feet: they are mirrored to face left or right, but never rotated.</summary>
    public bool horizontalFlipOnly;

    /// <summary>In cells.</summary>
    public float detectionRadius = 4;

    /// <summary>Seconds between two searches, while it has no target or no path.</summary>
    public float searchInterval = 0.1f;

    /// <summary>In cells per second, while it has a target.</summary>
    public float gridMoveSpeed = 8;

    /// <summary>Runs onto the cell of its target; otherwise it stops next to it.</summary>
    public bool allowTargetOccupiedGrid = true;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        Begin(module, context.SpawnPosition);
        Turn(module);
    }

    public override void Execute(ModuleExecutor module)
    {
        module.retargetSearchTimer += module.Clock.Delta;
        if (module.gridHomingCurrentGrid is not { } from)
        {
            if (IsDue(module))
                Begin(module, module.Position);
        }
        else if (module.gridHomingNextGrid is { } next)
            Step(module, from, next);
        else if (IsDue(module))
            Plan(module, from);
        if (module.isBeingDestroyed)
            return;
        if (IsDue(module) && !IsTarget(module.gridHomingTarget.Now))
            Search(module);
        Turn(module);
        Age(module);
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (
            Struck(module, other) is not { CurrentDurability: > 0, IsHittable: true } target
            || target.Faction == module.OwnerSystem?.Faction
        )
            return;
        if (module.forcePierce && ProjectilePierceRules.CanPierceThrough(target))
            module.RequestColliderGeneration(PlaceOf(other.Object));
        else
            Strike(module, PlaceOf(other.Object));
    }

    bool IsDue(ModuleExecutor module) => module.retargetSearchTimer + Clock.Slack >= searchInterval;

    void Begin(ModuleExecutor module, Vector3 place)
    {
        module.retargetSearchTimer = 0;
        if (
            GridRepository.Instance.GetGridAt(place) is not { IsWalkable: true, GridEntity: not IStopsProjectiles } cell
        )
            return;
        Plan(module, cell);
    }

    void Search(ModuleExecutor module)
    {
        module.retargetSearchTimer = 0;
        SceneObject? found = FindNearestEnemy(module, detectionRadius);
        module.gridHomingTarget = IsTarget(found) ? found : null;
    }

    /// <summary>Called in the middle of a cell: chooses a target anew, then hits it or chooses the next cell.</summary>
    void Plan(ModuleExecutor module, Grid own)
    {
        module.gridHomingCurrentGrid = own;
        GridRepository cells = GridRepository.Instance;
        module.Position = own.vector3Pos;
        Search(module);
        if (module.gridHomingTarget.Now is not { } target)
        {
            Patrol(module, own);
            return;
        }
        Grid at = cells.GetGridAt(PlaceOf(target))!; // A target always stands on a cell: see IsTarget.
        GridEntity quarry = target.Need<GridEntity>();
        bool isLarge = quarry is Character { data.gridSize: var size } && (size.x > 1 || size.y > 1);
        // An enemy of one cell is only hit from the side on a cell that he is just leaving.
        Grid? touched = CellBeside(own, quarry, except: isLarge ? null : at);
        if (touched is not null)
            Strike(module, touched.vector3Pos);
        else if (own == at)
            Strike(module, PlaceOf(target));
        else if (cells.GetManhattanDistance(own, at) == 1)
            module.gridHomingNextGrid = allowTargetOccupiedGrid ? at : null;
        else
            module.gridHomingNextGrid = cells.PathSearch.FindHunt(own, at, isLarge ? quarry : null, Heading(module));
    }

    /// <summary>A cell next to the given one that the enemy occupies.</summary>
    static Grid? CellBeside(Grid own, GridEntity quarry, Grid? except)
    {
        foreach (Vector2Int side in Grid.Sides)
        {
            Grid? beside = GridRepository.Instance.GetGridAt(own.pos + side);
            if (beside?.GridEntity == quarry && beside != except)
                return beside;
        }
        return null;
    }

    /// <summary>Runs straight ahead for as long as it can, then turns.</summary>
    static void Patrol(ModuleExecutor module, Grid own)
    {
        Vector2Int heading = Heading(module);
        int ahead = Grid.Sides.IndexOf(heading);
        module.gridHomingNextGrid = null;
        for (int i = 0; i < Grid.Sides.Length && module.gridHomingNextGrid is null; i++)
        {
            Vector2Int way = Grid.Sides[(ahead + i) % Grid.Sides.Length];
            if (GridRepository.Instance.GetGridAt(own.pos + way) is not { IsFree: true } cell)
                continue;
            module.gridHomingNextGrid = cell;
            module.direction = new(way.x, way.y, 0);
        }
    }

    void Step(ModuleExecutor module, Grid from, Grid next)
    {
        module.direction = Unit(next.vector3Pos - from.vector3Pos);
        float speed = module.gridHomingIsTracking ? gridMoveSpeed : module.speed;
        if (
            !Approach(module, next.vector3Pos, speed * module.Clock.Delta)
            && Vector3.Distance(module.Position, next.vector3Pos) > CenterArriveThreshold
        )
            return;
        Plan(module, next);
    }

    void Turn(ModuleExecutor module)
    {
        if (!horizontalFlipOnly)
        {
            if (rotateToDirection)
                Face(module, module.direction);
        }
        else if (module.direction.X != 0)
            module.visual.LocalScale = new(
                MathF.Abs(module.visual.LocalScale.X) * (module.direction.X < 0 ? 1 : -1),
                module.visual.LocalScale.Y
            );
    }

    static void Strike(ModuleExecutor module, Vector3 place)
    {
        module.RequestColliderGeneration(place);
        module.isBeingDestroyed = true;
        module.DespawnWithoutEndEffects();
    }

    /// <summary>The one of the four directions that is nearest to its flight.</summary>
    static Vector2Int Heading(ModuleExecutor module)
    {
        float x = module.direction.X,
            y = module.direction.Y;
        return MathF.Abs(x) >= MathF.Abs(y) ? new(x >= 0 ? 1 : -1, 0) : new(0, y >= 0 ? 1 : -1);
    }

    /// <summary>It runs on the ground, so it can't reach those who fly over a hole.</summary>
    static bool IsTarget(SceneObject? target) =>
        CombatTargets.IsFoe(target) && GridRepository.Instance.GetGridAt(PlaceOf(target)) is { IsWalkable: true };
}
