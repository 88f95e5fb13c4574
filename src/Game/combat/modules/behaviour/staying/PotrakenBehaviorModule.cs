/*
 * Initialize does the work, handing the boss the offset and the chosen pattern. The first Execute
 * then removes the module without end effects. With any other owner nothing is cast, but the
 * module goes away all the same.
 */
using Engine;

/// <summary>Makes the Potraken cast one of its patterns. Nothing flies.</summary>
public sealed class PotrakenBehaviorModule : BaseBehaviorModule
{
    public PotrakenAttackType attackType;

    /// <summary>From the boss's own cell.</summary>
    public Vector2Int offset = new(0, -1);

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        if (module.OwnerCharacter is not EnemyPotraken boss)
            return;
        // Whatever is neither column nor pillar is a sweep. Chance is only asked for SweepRandom,
        // where 0 means left; SweepRight matches neither condition and so goes right.
        if (attackType == PotrakenAttackType.Column)
            boss.CastColumnAttack(offset);
        else if (attackType == PotrakenAttackType.WidePillar)
            boss.CastWidePillarAttack(offset);
        else
            boss.CastSweepAttack(
                offset,
                isLeft: attackType == PotrakenAttackType.SweepLeft
                    || attackType == PotrakenAttackType.SweepRandom && Game.Of<IChance>().Next(0, 2) == 0
            );
    }

    public override void Execute(ModuleExecutor module) => module.DespawnWithoutEndEffects();

    public enum PotrakenAttackType
    {
        Column = 0,
        WidePillar = 1,
        SweepLeft = 2,
        SweepRight = 3,
        SweepRandom = 4,
    }
}
