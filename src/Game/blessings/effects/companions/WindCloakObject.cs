using System.Collections;
using System.Numerics;
using Engine;

/// <summary>A wind around the hero. Shots of others end in it.</summary>
public sealed class WindCloakObject : FollowingMark
{
    protected override void Created() => Object.Need<CircleShape>().ContactBegan += Catch;

    public void Initialize(Player wearer, Vector2 offset, float duration)
    {
        // The wind is no part of the hero, or whatever touches it would hit the hero.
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
        // A hero's own shots are seen to pass, and fly on.
        if (shot.OwnerCharacter is not Player)
            shot.GenerateOnEndEffect();
    }
}
