using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// Something digs up under the target, and a moment later it runs along the row, to the side that is free.
/// </summary>
public sealed class GorgonSkillEffectModule : BaseEffectModule
{
    const float RiseSeconds = 1;

    public required AttackData attackData;

    /// <summary>What digs up. It is drawn running to the left, and goes by itself.</summary>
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
        Pool.Get(effectPrefab, Character.PlaceOf(origin)).LocalScale = new(-way, 1);
        CharacterAudio.TryPlayGorgonSound(caster.Object, "diggercast", Character.PlaceOf(origin));
        for (int x = 0; x <= attackData.behaviorSpeed * attackData.behaviorDuration; x++)
        {
            Grid? cell = GridRepository.Instance.GetGridAt(origin.x + x * way, origin.y);
            // Walls and pillars stop it, so nobody behind them need flee.
            if (cell?.GridEntity is GridFeature thing && !ProjectilePierceRules.CanPierceThrough(thing))
                break;
            DangerArea.Show(cell, RiseSeconds, x / attackData.behaviorSpeed);
        }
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

    /// <summary>Whatever the room ends with, or a wall in it.</summary>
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
