using Engine;

public sealed class ChronologicalAuraGeneratorBuff : BlessBuff
{
    public required Template aura;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveChronologicalAuraGeneratorEffect(player, instance, aura);
}

/// <summary>Now and then a step leaves a place where time runs for the hero and against all enemies.</summary>
public sealed class ActiveChronologicalAuraGeneratorEffect(Player player, BlessInstance instance, Template aura)
    : BlessingEffect(player, instance)
{
    readonly List<Ref<ChronologicalAuraBehavior>> _standing = [];
    float _currentChance,
        _currentDuration;

    /// <summary>Auras that stand when the blessing goes run out by themselves.</summary>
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
