using Engine;

/// <summary>An area around its caster that hits like any other area, and can grow.</summary>
public sealed class CasterFollowTickBehaviorModule : CasterAreaBehaviorModule, IGrowingArea
{
    /// <summary>It only hits, and shows that, while somebody is this near or within its own range.</summary>
    const float NearCells = 5;

    public void AdjustSpriteSize(ModuleExecutor module, AttackData attackData) => Size(module, attackData);

    protected override void Tick(ModuleExecutor module)
    {
        Contacts contacts = module.Game.Contacts;
        float reach = Math.Max(NearCells, module.HittingAttack.colliderData.BoxSize.Length() / 2);
        contacts.InCircle(module.Object.Position, reach, ~contacts.MaskOf(AttackCollider.Layer), module.Near);
        bool isAnybodyNear = HasFoe(module);
        module.Near.Clear();
        // Most of the time nobody is near, and the hit can be saved.
        if (!isAnybodyNear)
            return;
        // Each tick needs a wave of its own, or everybody would be hit just once.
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
