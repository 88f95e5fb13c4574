/// <summary>An area around its caster that hits as all areas do, and can grow while it lasts.</summary>
public sealed class CasterFollowTickBehaviorModule : CasterAreaBehaviorModule, IGrowingArea
{
    public void AdjustSpriteSize(ModuleExecutor module, AttackData? attackData) => Size(module, attackData ?? module.Context.AttackData);

    protected override void Tick(ModuleExecutor module)
    {
        // A wave of its own for each tick, or everybody would be hit just once.
        module.ResetProjectileHitMemory();
        module.RequestColliderGeneration(module.Position);
    }
}
