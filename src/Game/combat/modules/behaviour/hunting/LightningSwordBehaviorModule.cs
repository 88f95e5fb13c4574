/*
 * Leads a chain of strikes from enemy to enemy, keeping its progress in the ModuleExecutor and
 * only settings here. Initialize takes over the first target and chain limit waiting in the
 * AttackSystem, then clears them. Each Execute either continues a jump, striking on arrival, or
 * rests, and looks for the next target once the rest is over.
 */
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Lightning that hits one enemy after the other, and rests for a moment at each.</summary>
public sealed class LightningSwordBehaviorModule : ChainBehaviorModule
{
    const int SearchRadius = 4,
        UsualChain = 2;

    /// <summary>Seconds that a jump takes, and the rest after it.</summary>
    public float moveTime = 0.08f,
        lingerTime = 0.25f;

    public LightningSwordBehaviorModule() => visualFadeOutSeconds = 0.35f;

    public static bool HasChainableEnemyNear(Vector3 origin, SceneObject? excludePrimary) =>
        FindNext(origin, SearchRadius, excludePrimary) is not null;

    /// <summary>Lightning that can't jump to anybody would just hang there.</summary>
    public override bool CanBeginAt(Vector3 place) => HasChainableEnemyNear(place, excludePrimary: null);

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        Begin(module);
        AttackSystem system = context.OwnerSystem;
        if (system.PendingLightningSwordPrimaryTarget is { IsAlive: true } first)
        {
            module.firstChainTarget = first;
            module.alreadyHitTargets.Add(first);
            LeaveFrom(module, PlaceOf(first));
        }
        // A pending limit of 0 still gives 1, and 3 gives 3; below 0 the attack's data decides.
        module.maxChainCount =
            system.PendingLightningSwordMaxChain >= 0
                ? Math.Max(system.PendingLightningSwordMaxChain, 1)
                : TargetsOf(context.AttackData, UsualChain);
        // Both values count for one launch; left in place, the next sword of this system would
        // take them too.
        system.PendingLightningSwordPrimaryTarget = null;
        system.PendingLightningSwordMaxChain = -1;
    }

    public override void Execute(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        // Checked first, so the end of its time cuts off even a jump under way.
        if (module.duration <= module.lifetime + Clock.Slack)
            End(module);
        else if (module.chainNextTargetPos is { } next)
        {
            if (Jump(module, next, moveTime))
                Strike(module, next, SfxId.Blessing_LightningSword);
        }
        else if (Linger(module))
        {
            // After a search without result it rests once more, then ends without searching again.
            if (module.pendingDestroyAfterGraceLinger || module.currentChainCount >= module.maxChainCount)
                End(module);
            else
                module.pendingDestroyAfterGraceLinger = !Aim(module, SearchRadius);
        }
    }

    /// <summary>Rests for one step. True when the rest is over.</summary>
    bool Linger(ModuleExecutor module)
    {
        module.chainLingerTimer += module.Clock.Delta;
        if (module.chainLingerTimer + Clock.Slack < lingerTime)
            return false;
        // The excess is dropped: in steps of 0.1 s, a rest of 0.25 ends at 0.3 and the next starts
        // from 0.
        module.chainLingerTimer = 0;
        return true;
    }
}
