using Engine;

/// <summary>
/// Plays a hero as somebody who knows what he is good at: goes to the nearest foe and strikes, and holds when one stands in line and
/// the skill would be worth it. It never flees.
/// </summary>
sealed class Brawler(GameDriver driver, Player hero, Random chance)
{
    const int FarthestWay = 1000;
    const double TapSeconds = 0.03;
    static readonly (Key Key, int X, int Y)[] _ways = [(Key.W, 0, 1), (Key.S, 0, -1), (Key.A, -1, 0), (Key.D, 1, 0)];

    readonly List<Enemy> _foes = [];
    readonly List<Grid> _way = [];
    readonly SkillSense _skill = new(chance);
    Key? _held;
    double _until;

    public void Step()
    {
        double now = driver.Game.Clock.RealTime;
        if (now < _until) return;
        if (_held is { } key)
        {
            driver.KeyUp(key);
            _held = null;
            return;
        }
        if (hero is not { CurrentState: CharacterState.Idle, ThisGrid: { } cell }) return;
        (Key way, double seconds) = _skill.Aim(hero, cell) ?? (Towards(cell), TapSeconds);
        driver.KeyDown(way);
        (_held, _until) = (way, now + seconds);
    }

    Key Towards(Grid cell)
    {
        _foes.Clear();
        driver.Game.Tree.Root.GetAllInChildren(_foes);
        _foes.RemoveAll(foe => foe.IsDie || foe.ThisGrid is null);
        // Ice carries it past where it wanted to go, again and again.
        if (chance.Next(12) > 0)
            foreach (Enemy foe in _foes.OrderBy(foe => Math.Abs(foe.ThisGrid!.x - cell.x) + Math.Abs(foe.ThisGrid.y - cell.y))) // Those without a cell were left out.
                if (AStarPathfinder.FindPath(cell, foe.ThisGrid!, MovementType.Ground, hero, FarthestWay, _way) && _way.Count >= 2)
                    return _way[1].x > cell.x ? Key.D : _way[1].x < cell.x ? Key.A : _way[1].y > cell.y ? Key.W : Key.S;
        return _ways[chance.Next(_ways.Length)].Key;
    }
}
