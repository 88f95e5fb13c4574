using Engine;

/// <summary>An area around its caster that hits as all areas do, and can grow while it lasts.</summary>
public sealed class CasterFollowTickBehaviorModule : CasterAreaBehaviorModule, IGrowingArea
{
    /// <summary>Its blows are seen while anybody is so near, or within an area that is larger.</summary>
    const float NearCells = 5;

    public void AdjustSpriteSize(ModuleExecutor module, AttackData attackData) => Size(module, attackData);

    protected override void Tick(ModuleExecutor module)
    {
        Contacts contacts = module.Game.Contacts;
        float reach = Math.Max(NearCells, module.HittingAttack.colliderData.BoxSize.Length() / 2);
        contacts.InCircle(module.Object.Position, reach, ~contacts.MaskOf(AttackCollider.Layer), module.Near);
        bool isAnybodyNear = HasFoe(module);
        module.Near.Clear();
        // The area burns all the time, and mostly nobody stands in it.
        if (!isAnybodyNear)
            return;
        // A wave of its own for each tick, or everybody would be hit just once.
        module.ResetProjectileHitMemory();
        module.RequestColliderGeneration(module.Position);
    }

    static bool HasFoe(ModuleExecutor module)
    {
        foreach (Shape shape in module.Near)
            if (
                shape.Object.GetInParents<IDamageable>() is { IsHittable: true } body
                && body.Faction != module.OwnerSystem?.Faction
            )
                return true;
        return false;
    }
}
