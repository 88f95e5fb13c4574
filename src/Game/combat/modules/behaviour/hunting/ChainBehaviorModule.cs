using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Jumps from enemy to enemy and hits each of them once.</summary>
public abstract class ChainBehaviorModule : BaseBehaviorModule
{
    /// <summary>How long its trail takes to fade after the end.</summary>
    public float visualFadeOutSeconds;

    /// <summary>The nearest enemy that it may hit next.</summary>
    /// <param name="radius">In cells.</param>
    protected static SceneObject? FindNext(
        Vector3 from,
        int radius,
        SceneObject? spared = null,
        List<Ref<SceneObject>>? struck = null
    )
    {
        GridRepository cells = GridRepository.Instance;
        if (cells.GetGridAt(from) is not { } middle)
            return null;
        SceneObject? next = null;
        float least = float.MaxValue;
        for (int x = -radius; x <= radius; x++)
        for (int y = -radius; y <= radius; y++)
        {
            if (
                x * x + y * y > radius * radius
                || cells.GetGridAt(middle.x + x, middle.y + y)?.GridEntity is not { } who
                || who.Object == spared
                || struck?.Contains(who.Object) == true
                || !CombatTargets.IsFoe(who.Object)
            )
                continue;
            float distance = Vector3.Distance(PlaceOf(who.Object), from);
            if (distance < least)
                (next, least) = (who.Object, distance);
        }
        return next;
    }

    protected static void Begin(ModuleExecutor module)
    {
        // Not scaled: faster blessings don't shorten a chain.
        module.duration = module.Context.AttackData.behaviorDuration;
        LeaveFrom(module, module.Position);
    }

    protected static void LeaveFrom(ModuleExecutor module, Vector3 place)
    {
        module.MoveTo(place);
        module.chainStartPos = place;
    }

    /// <summary>Chooses the next enemy. False when nobody is left.</summary>
    protected static bool Aim(ModuleExecutor module, int radius)
    {
        if (FindNext(module.Position, radius, struck: module.alreadyHitTargets) is not { } next)
            return false;
        module.chainNextTargetPos = PlaceOf(next);
        module.targetTransform = next;
        module.chainMoveTimer = 0;
        return true;
    }

    /// <summary>Moves one step of a jump that takes this many seconds. True when the jump is over.</summary>
    protected static bool Jump(ModuleExecutor module, Vector3 place, float seconds)
    {
        module.chainMoveTimer += module.Clock.Delta;
        float part = module.chainMoveTimer + Clock.Slack < seconds ? module.chainMoveTimer / seconds : 1;
        module.MoveTo(Vector3.Lerp(module.chainStartPos, place, part));
        return part >= 1;
    }

    protected static void Strike(ModuleExecutor module, Vector3 place, SfxId sound)
    {
        Vector3 way = Unit(place - module.chainStartPos);
        if (!IsZero(way))
            module.direction = way;
        LeaveFrom(module, place);
        module.RequestColliderGeneration(place);
        module.currentChainCount++;
        module.chainNextTargetPos = null;
        // The target may have moved on, and somebody else may stand there now. The chain spares both from now on.
        Remember(module, module.targetTransform.Now);
        Remember(module, module.firstChainTarget.Now);
        Remember(module, GridRepository.Instance.GetGridAt(place)?.GridEntity?.Object);
        Sfx.PlayAt(sound, module.Object.Position);
    }

    protected void End(ModuleExecutor module)
    {
        SceneObject? trail = module.spawnedVisualObject;
        module.spawnedVisualObject = null;
        if (trail is not null)
            DiesAway.Begin(trail, visualFadeOutSeconds);
        module.GenerateOnEndEffect();
    }

    static void Remember(ModuleExecutor module, SceneObject? struck)
    {
        if (struck is not null && !module.alreadyHitTargets.Contains(struck))
            module.alreadyHitTargets.Add(struck);
    }
}
