using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// Something digs itself out under the target and, a moment later, runs along the row to the open side.
/// </summary>
public sealed class GorgonSkillEffectModule : BaseEffectModule
{
    const float RiseSeconds = 1;

    /// <summary>So many steps more than one can be taken before it rises.</summary>
    const int MostFurtherSteps = 1;

    public required AttackData attackData;

    /// <summary>What digs itself out. It is drawn running to the left, and returns itself to the pool.</summary>
    public required Template effectPrefab;
    public int sideCheckDistance = 4;

    public override void Execute(EffectContext context)
    {
        if (context.Caster is not { } caster)
            return;
        Vector3 place = context.FindTargets() is { Positions: [var first, ..] } ? first : context.effectPosition;
        if (GridRepository.Instance.CellAt(place) is not { } origin)
            return;
        int way = HasWall(origin, 1) && !HasWall(origin, -1) ? -1 : 1;
        List<Grid> run = [];
        for (int x = 0; x <= attackData.behaviorSpeed * attackData.behaviorDuration; x++)
        {
            Grid? cell = GridRepository.Instance.GetGridAt(origin.x + x * way, origin.y);
            // Walls and pillars stop it, so there is no danger behind them.
            if (cell is null || cell.GridEntity is GridFeature thing && !ProjectilePierceRules.CanPierceThrough(thing))
                break;
            run.Add(cell);
        }
        // It rises too soon for whoever the Gorgon has in a corner.
        if (WayOut.FurtherSteps(origin, run, avoidsOthers: false) is null or > MostFurtherSteps)
            return;
        Pool.Get(effectPrefab, Character.PlaceOf(origin)).LocalScale = new(-way, 1);
        CharacterAudio.TryPlayGorgonSound(caster.Object, "diggercast", Character.PlaceOf(origin));
        bool isHeavy = caster is Enemy foe && foe.IsHeavy(attackData.damageRate);
        for (int x = 0; x < run.Count; x++)
            DangerArea.Show(run[x], RiseSeconds, x / attackData.behaviorSpeed, isHeavy);
        caster.Run(Co_Run(caster, origin, way));
    }

    IEnumerator Co_Run(Character caster, Grid origin, int way)
    {
        yield return Wait.Seconds(RiseSeconds);
        if (!caster.IsDie)
            caster.AttackSystem.CreateModuleExecutor(
                attackData,
                caster,
                targetTransform: null,
                origin.vector3Pos + new Vector3(way, 0, 0),
                spawnPositionOverride: origin.vector3Pos
            );
    }

    /// <summary>Whether a wall, or the end of the room, is near on that side.</summary>
    bool HasWall(Grid origin, int way)
    {
        for (int far = 1; far <= sideCheckDistance; far++)
            if (
                GridRepository.Instance.GetGridAt(origin.x + far * way, origin.y)
                is not { IsWalkable: true, GridEntity: not IStopsProjectiles }
            )
                return true;
        return false;
    }
}
