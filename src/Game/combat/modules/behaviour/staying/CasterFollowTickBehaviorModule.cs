using Engine;

/// <summary>An area around its caster that hits as all areas do, and can grow while it lasts.</summary>
public sealed class CasterFollowTickBehaviorModule : CasterAreaBehaviorModule, IGrowingArea
{
    /// <summary>No area reaches further from its middle.</summary>
    const float Farthest = 5;

    public void AdjustSpriteSize(ModuleExecutor module, AttackData attackData) => Size(module, attackData);

    protected override void Tick(ModuleExecutor module)
    {
        // The area burns all the time, and mostly nobody stands in it.
        if (!IsAnybodyNear(module))
            return;
        // A wave of its own for each tick, or everybody would be hit just once.
        module.ResetProjectileHitMemory();
        module.RequestColliderGeneration(module.Position);
    }

    static bool IsAnybodyNear(ModuleExecutor module)
    {
        Contacts contacts = module.Game.Contacts;
        contacts.InCircle(module.Object.Position, Farthest, ~contacts.MaskOf(AttackCollider.Layer), module.Near);
        bool isAnybody = false;
        foreach (Shape shape in module.Near)
            isAnybody |=
                shape.Object.GetInParents<IDamageable>() is { IsHittable: true } body
                && body.Faction != module.OwnerSystem?.Faction;
        module.Near.Clear();
        return isAnybody;
    }
}
