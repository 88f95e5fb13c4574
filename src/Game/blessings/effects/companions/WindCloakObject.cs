using System.Collections;
using System.Numerics;
using Engine;

/// <summary>A wind around the hero that stops projectiles of enemies.</summary>
public sealed class WindCloakObject : FollowingMark
{
    protected override void Created() => Object.Need<CircleShape>().ContactBegan += Catch;

    public void Initialize(Player wearer, Vector2 offset, float duration)
    {
        // The wind only follows the hero. As a part of him, it would pass on everything that touches it as a hit.
        BeginFollow(wearer.Object, offset);
        Run(Co_Blow(duration));
    }

    IEnumerator Co_Blow(float duration)
    {
        yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(duration));
        Pool.Return(Object);
    }

    static void Catch(Shape other)
    {
        if (
            other.Object.Get<ModuleExecutor>()
            is not { Context.AttackData.behaviorModule: ProjectileBehaviorModule } shot
        )
            return;
        ObjectPoolManager.Instance.Get<Effect>(
            (int)EnviormentEffectType.PointAttack,
            shot.Object.Position,
            category: EffectCategory.Environment
        );
        // A hero's own projectiles fly on, and only show the effect.
        if (shot.OwnerCharacter is not Player)
            shot.GenerateOnEndEffect();
    }
}
