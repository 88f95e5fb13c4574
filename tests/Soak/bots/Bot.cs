using Engine;

/// <summary>
/// Plays in the simplest way: goes to the nearest foe it can reach and strikes, and now and then charges the great
/// blow.
/// </summary>
public sealed class Bot(GameDriver driver, Random chance)
{
    const int FarthestWay = 1000,
        MostLooks = 20;
    const double TapSeconds = 0.05,
        ChargeSeconds = 1.5,
        RestSeconds = 0.1;

    /// <summary>How long a player takes to read a short line.</summary>
    public const double ReadSeconds = 1.3;

    readonly List<Enemy> _foes = [];
    readonly List<Grid> _way = [];
    readonly NearestWay _dryWay = new();
    Key? _held;
    double _until;
    int _looks;

    /// <summary>Where it goes when there is nobody to fight.</summary>
    public Grid? Goal { get; set; }

    /// <summary>Whether the bot takes karma cards; otherwise it always goes on without one.</summary>
    public bool TakesCards { get; init; } = true;

    /// <summary>Part of the name of a gain. The bot takes such a card whenever it sees one.</summary>
    public string? Liked { get; set; }

    /// <summary>Whether the bot has to choose a karma card. Play waits until it has.</summary>
    public bool IsAsked => KarmaManager.InstanceOrNone is { Choices.IsAsking: true };

    /// <summary>How many foes were alive when the bot last looked.</summary>
    public int Foes => _foes.Count;

    /// <summary>Which foes these are, and where.</summary>
    public string FoesLeft => string.Join(", ", _foes.Select(foe => $"{foe.enemyType} on {foe.ThisGrid}"));

    /// <summary>Makes the hero invulnerable, and lets each of his blows kill.</summary>
    public static void Strengthen(Player? hero)
    {
        if (hero is not { HealthSystem: var health, AttributeSystem: var stats })
            return;
        health.SetCheatImmortal(true);
        stats.RemoveAllModifiersFromSource(typeof(Bot));
        stats.AddModifier(StatType.Attack, new(1000, ModifierType.Percent, typeof(Bot), StatModifierLayer.Run));
    }

    public void Step()
    {
        if (driver.Game.Clock.RealTime < _until)
            return;
        if (_held is { } key)
        {
            driver.KeyUp(key);
            _held = null;
            // A gate first shows what the hero would leave behind, and ignores presses until that can have been read.
            bool isAtGoal = _foes.Count == 0 && Goal is { } goal && IsBeside(goal);
            // Cards do the same, so that blows from the fight don't choose one.
            _until = driver.Game.Clock.RealTime + (isAtGoal || IsAsked ? ReadSeconds : RestSeconds);
            return;
        }
        if (IsAsked)
        {
            Hold(Answer(), TapSeconds);
            return;
        }
        _looks = 0;
        _foes.Clear();
        driver.Game.Tree.Root.GetAllInChildren(_foes);
        // Foes in a secret pocket can't be seen, and count only once it is open.
        _foes.RemoveAll(foe => foe.ThisGrid is null || !RoomController.IsEnemyValidCombatTarget(foe));
        if (GameManager.Instance.ActivePlayer is not { IsDie: false, ThisGrid: { } cell } hero)
            return;
        Key chosen = Choose(hero, cell);
        // The great blow is charged only against foes: doors ignore a hero who is still striking.
        Hold(chosen, chance.Next(8) == 0 && _foes.Count > 0 ? ChargeSeconds : TapSeconds);
    }

    /// <summary>Whether the hero stands right beside that cell.</summary>
    public static bool IsBeside(Grid goal) =>
        GameManager.Instance.ActivePlayer?.ThisGrid is { } cell
        && GridRepository.Instance.GetManhattanDistance(cell, goal) == 1;

    void Hold(Key key, double seconds)
    {
        driver.KeyDown(key);
        _held = key;
        _until = driver.Game.Clock.RealTime + seconds;
    }

    Key Answer()
    {
        KarmaChoiceUIController.KarmaChoiceData choice = Popups.Get<KarmaSelectUI>().choiceController.CurrentChoice;
        // It gives up after some cards, because not every choice can be skipped.
        if (choice.isSkipChoice == TakesCards && _looks < MostLooks)
        {
            _looks++;
            return choice.isSkipChoice ? Key.Left : Key.Right;
        }
        if (Liked is { } liked && choice.positiveEffectId?.Contains(liked, StringComparison.Ordinal) == true)
            return Key.Enter;
        return TakesCards && chance.Next(2) == 0 ? Key.Left : Key.Enter;
    }

    Key Choose(Player hero, Grid cell)
    {
        // Whoever always takes the shortest way can step to and fro for ever.
        if (chance.Next(12) == 0)
            return NearestWay.Any(chance);
        foreach (
            Enemy foe in _foes.OrderBy(foe => Math.Abs(foe.ThisGrid.x - cell.x) + Math.Abs(foe.ThisGrid.y - cell.y))
        )
            if (WayTo(hero, cell, foe.ThisGrid) is { } towards)
                return towards;
        return (Goal is { } goal ? WayTo(hero, cell, goal) : null) ?? NearestWay.Any(chance);
    }

    /// <summary>The key that leads towards the goal; null when no way does.</summary>
    Key? WayTo(Player hero, Grid cell, Grid goal)
    {
        if (!AStarPathfinder.FindPath(cell, goal, MovementType.Ground, hero, FarthestWay, _way) || _way.Count < 2)
            return null;
        // Over ice he would slide past the goal again and again, so he goes round it where he can.
        if (
            _way.Exists(IsIce)
            && !IsBeside(goal)
            && _dryWay.Find(cell, at => GridRepository.Instance.GetManhattanDistance(at, goal) == 1, IsIce) is { } dry
        )
            return dry;
        Grid next = _way[1];
        return NearestWay.Ways.First(way => NearestWay.At(cell, way.X, way.Y) == next).Key;
    }

    static bool IsIce(Grid cell) => cell.GridCovers.Any(static cover => cover is IceTrap);
}
