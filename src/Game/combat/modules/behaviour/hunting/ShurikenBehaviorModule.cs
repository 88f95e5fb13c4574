using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>A throwing star that flies from enemy to enemy without resting.</summary>
public sealed class ShurikenBehaviorModule : ChainBehaviorModule, IChecked
{
    /// <summary>In cells.</summary>
    public int chainSearchRadius = 5;

    /// <summary>
    /// Each jump takes <see cref="chainDelay"/>, however far it is; otherwise it flies at <see cref="moveSpeed"/>.
    /// </summary>
    public bool useLerp = true;
    public float chainDelay = 0.15f;

    /// <summary>In cells per second.</summary>
    public float moveSpeed = 30;

    public ShurikenBehaviorModule() => visualFadeOutSeconds = 0.05f;

    /// <summary>Whether there is anybody to hit from that place.</summary>
    /// <param name="primaryEnemy">
    /// Has no effect: the enemy who was hit first counts like all others while he lives.
    /// </param>
    public static bool HasFlyableChainTarget(Vector3 origin, SceneObject? primaryEnemy, int searchRadius) =>
        FindNext(origin, searchRadius) is not null;

    public void Check(ContentCheck check) => check.That(chainSearchRadius >= 1, chainSearchRadius);

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        Begin(module);
        module.maxChainCount = TargetsOf(context.AttackData);
    }

    public override void Execute(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        if (module.duration <= module.lifetime + Clock.Slack)
        {
            End(module);
            return;
        }
        if (module.chainNextTargetPos is { } next)
        {
            bool isThere = useLerp
                ? Jump(module, next, chainDelay)
                : Approach(module, next, moveSpeed * module.Clock.Delta);
            if (!isThere)
                return;
            Strike(module, next, SfxId.Blessing_Shuriken_Fly);
        }
        if (module.currentChainCount >= module.maxChainCount || !Aim(module, chainSearchRadius))
            End(module);
    }
}
