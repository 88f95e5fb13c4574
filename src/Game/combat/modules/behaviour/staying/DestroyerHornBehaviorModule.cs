/*
 * Adds a percentage to the owner's attack while he stands in the square of cells around the
 * module. Initialize checks at once, and Execute checks again at each tick before it ages the
 * module. All of them go through Strengthen, which acts only when the state kept in Zone changes.
 * CleanUp reports the hero as outside, so the bonus doesn't outlast the zone.
 */
using Engine;

/// <summary>
/// A zone in which the hero's attack is stronger. Several zones add up, since each brings its own bonus.
/// </summary>
public sealed class DestroyerHornBehaviorModule : BaseBehaviorModule
{
    /// <summary>Seconds between two checks of where the hero stands.</summary>
    public float checkInterval = 0.2f;

    /// <summary>In percent.</summary>
    public float attackBuffPercent = 20;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context) => Check(module);

    public override void Execute(ModuleExecutor module)
    {
        if (TryTick(module, checkInterval))
            Check(module);
        Age(module);
    }

    public override void CleanUp(ModuleExecutor module) => Strengthen(module, isInside: false);

    void Check(ModuleExecutor module) => Strengthen(module, HasHeroInside(module));

    void Strengthen(ModuleExecutor module, bool isInside)
    {
        Zone zone = module.Keep<Zone>();
        // Without this, each check inside would add the modifier once more.
        if (zone.IsHeroInside == isInside)
            return;
        zone.IsHeroInside = isInside;
        if (module.OwnerCharacter?.AttributeSystem is not { } stats)
            return;
        // 20 percent becomes 0.2. The module is the source, so leaving removes this zone's bonus
        // and not that of another.
        if (isInside)
            stats.AddModifier(
                StatType.Attack,
                new(attackBuffPercent / 100, ModifierType.Percent, module, StatModifierLayer.Run)
            );
        else
            stats.RemoveAllModifiersFromSource(module, emitDirty: false);
        stats.ForceRecalculate();
    }

    static bool HasHeroInside(ModuleExecutor module)
    {
        if (module.OwnerCharacter is not Player { ThisGrid: { } stands } || CellUnder(module) is not { } middle)
            return false;
        // Rounded up: a range of 1.5 reaches 2 cells to each side, corners included.
        int radius = (int)MathF.Ceiling(module.Context.AttackData.colliderData.colliderRange);
        return Math.Abs(stands.x - middle.x) <= radius && Math.Abs(stands.y - middle.y) <= radius;
    }

    sealed class Zone
    {
        public bool IsHeroInside { get; set; }
    }
}
