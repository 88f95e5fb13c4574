using Engine;

/// <summary>
/// For developers: keeps the hero's energy full while that is switched on. 9 shows the place of his cell, and Shift and
/// B make him bleed.
/// </summary>
public sealed class HeroTools : Component
{
    const float Height = 2;

    static readonly Color _color = new(0, 1, 0);

    /// <summary>The hero over whose head a cell is shown now, and that cell.</summary>
    (Ref<Player> Hero, Grid? Cell) _told;
    bool _showsCell;

    protected override void Created()
    {
        Input input = Game.Of<Input>();
        input.Add(this, "number of the cell", Key.Digit9).Pressed += () => _showsCell = !_showsCell;
        input.Add(this, "bleed", Key.B).Pressed += () =>
        {
            if (input.IsDown(Key.LeftShift) || input.IsDown(Key.RightShift))
                Bleed();
        };
    }

    protected override void Update()
    {
        bool isTireless = CheatSettings.CheatInfiniteEnergy;
        // Mostly nothing is switched on, and then it costs nothing.
        if (!isTireless && !_showsCell && _told.Cell is null)
            return;
        Player? hero = HeroCheats.Hero;
        if (isTireless && hero is { IsDie: false } && hero.CurrentEnergy != hero.FullEnergy)
            hero.NotifyEnergyChanged(hero.FullEnergy);
        Grid? cell = _showsCell ? hero?.ThisGrid : null;
        if ((hero, cell) != (_told.Hero.Now, _told.Cell))
            Tell(hero, cell);
    }

    protected override void Disabled() => Tell(null, null);

    void Tell(Player? hero, Grid? cell)
    {
        if (_told is { Cell: not null, Hero.Now: { } before } && (before != hero || cell is null))
            InGameMessageManager.InstanceOrNone?.HidePersistentMessage(before.Object);
        if (hero is not null && cell is not null)
            InGameMessageManager.InstanceOrNone?.ShowPersistentMessage(
                $"({cell.x}, {cell.y})",
                hero.Object,
                _color,
                Height
            );
        _told = (hero, cell);
    }

    static void Bleed()
    {
        if (HeroCheats.Hero is not { ConditionHandler: var conditions } hero)
            return;
        conditions.AddEffect(StatusType.Bleed, grade: 0, hero, hero);
        Log.Info($"[Player] Shift and B: the hero bleeds={conditions.HasStatus(StatusType.Bleed)}");
    }
}
