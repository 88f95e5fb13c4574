using System.Numerics;

/// <summary>A mark that tells its boss when it strikes.</summary>
public sealed class CalamityHollowThunderBehaviorModule : ChaseThenStrikeBehaviorModule
{
    protected override void Strike(ModuleExecutor module)
    {
        base.Strike(module);
        (module.OwnerCharacter as ICallsThunder)?.OnSkill3Strike(module.Context.AttackData, module.Position);
    }
}

public interface ICallsThunder
{
    void OnSkill3Strike(AttackData attackData, Vector3 position);
}
