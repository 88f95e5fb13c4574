using Engine;

/// <summary>
/// An area that moves with its caster and hits at regular intervals. It ends when he dies, or when the code that made
/// it says so.
/// </summary>
public abstract class CasterAreaBehaviorModule : BaseBehaviorModule, IChecked
{
    const int Grades = 4;

    /// <summary>Seconds between two hits.</summary>
    public float tickInterval = 0.5f;

    /// <summary>
    /// How many cells it covers on the screen, for an attack range below 3.5, below 4.5, below 5, and above.
    /// </summary>
    public float[] widthByGrade = [3, 3, 5, 5],
        heightByGrade = [3, 3, 5, 5];

    public void Check(ContentCheck check)
    {
        check.That(widthByGrade.Length == Grades, widthByGrade.Length);
        check.That(heightByGrade.Length == Grades, heightByGrade.Length);
    }

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        module.duration = float.MaxValue;
        Size(module, context.AttackData);
        if ((context.OriginalGridEntity ?? module.OwnerCharacter) is not { } caster)
            return;
        module.targetTransform = caster.Object;
        module.MoveTo(PlaceOf(caster.Object));
    }

    public override void Execute(ModuleExecutor module)
    {
        if (
            module.targetTransform.Now?.Get<GridEntity>() is not { IsActive: true } caster
            || caster is Enemy { IsDie: true }
        )
        {
            module.DespawnWithoutEndEffects();
            return;
        }
        module.MoveTo(PlaceOf(caster.Object));
        // A hero may be revived, and then the area goes on.
        if (caster is Character { IsDie: true })
            return;
        if (TryTick(module, tickInterval))
            Tick(module);
    }

    protected abstract void Tick(ModuleExecutor module);

    protected void Size(ModuleExecutor module, AttackData attackData)
    {
        if (module.spawnedVisualObject is not { } seen)
            return;
        int grade = attackData.colliderData.colliderRange switch
        {
            >= 5 => 3,
            >= 4.5f => 2,
            >= 3.5f => 1,
            _ => 0,
        };
        var tiled = new List<TiledSprite>();
        seen.GetAllInChildren(tiled, alsoInactive: true);
        foreach (TiledSprite sprite in tiled)
            sprite.size = new(widthByGrade[grade], heightByGrade[grade]);
    }
}
