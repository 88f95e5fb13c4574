using Engine;

public sealed class ChronologicalAuraGeneratorBuff : BlessBuff
{
    public required Template aura;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveChronologicalAuraGeneratorEffect(player, instance, aura);
}

/// <summary>A step may leave an area in which the hero is faster and enemies are slower.</summary>
public sealed class ActiveChronologicalAuraGeneratorEffect(Player player, BlessInstance instance, Template aura)
    : BlessingEffect(player, instance)
{
    readonly List<Ref<ChronologicalAuraBehavior>> _standing = [];
    float _currentChance,
        _currentDuration;

    /// <summary>Auras that are still there when the blessing is lost run out by themselves.</summary>
    protected override void Begin() =>
        OnArrival(_ =>
        {
            if (Hero.PrevGrid is { } left && Rolls(_currentChance))
                FireOnStep(() => Spawn(left));
        });

    protected override void RecalculateStats()
    {
        _currentChance = ValueOf(BlessTag.Chance);
        _currentDuration = ValueOf(BlessTag.Time);
    }

    void Spawn(Grid cell)
    {
        _standing.RemoveAll(static aura => aura.Now is null);
        if (_standing.Exists(aura => aura.Now!.Overlaps(cell))) // Those that have gone were removed above.
            return;
        var placed = Pool.Get(aura, new(cell.x, cell.y)).Need<ChronologicalAuraBehavior>();
        placed.Initialize(Hero, cell, _currentDuration);
        _standing.Add(placed);
        FlashIcon();
    }
}
