using Engine;

/// <summary>
/// Plays a hero as somebody who knows what he is good at: goes to the nearest foe and strikes, and holds when one stands in line and
/// the skill would be worth it. It never flees.
/// </summary>
sealed class Brawler(GameDriver driver, Player hero, Random chance)
{
    const int FarthestWay = 1000, Reach = 3;
    const double TapSeconds = 0.03, ChannelSeconds = 1.6, ReleaseSeconds = 0.25;
    static readonly (Key Key, int X, int Y)[] _ways = [(Key.W, 0, 1), (Key.S, 0, -1), (Key.A, -1, 0), (Key.D, 1, 0)];

    readonly List<Enemy> _foes = [];
    readonly List<Grid> _way = [];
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
        bool holds = IsWorthIt() && chance.Next(3) > 0;
        Key? inLine = holds ? FoeInLine(cell) : null;
        driver.KeyDown((_held = inLine ?? Towards(cell)).Value);
        _until = now + (inLine is null ? TapSeconds : hero.UsesActiveSkillChargeBar ? ReleaseSeconds + (hero.thisController?.MinSkillCastingTime ?? 0) : ChannelSeconds);
    }

    bool IsWorthIt() => hero switch
    {
        PlayerDudi souls => souls.SoulCount >= 3,
        PlayerE100 charged => charged.CurrentElectricCurrent >= charged.skillCost,
        PlayerShaman caller => caller.spirits.Count >= 3,
        PlayerWolf wolf => !wolf.IsWolf,
        _ => true,
    };

    Key? FoeInLine(Grid cell)
    {
        foreach ((Key key, int x, int y) in _ways)
            for (int step = 1; step <= Reach && GridRepository.Instance?.GetGridAt(cell.x + x * step, cell.y + y * step) is { } seen; step++)
                if (seen.GridEntity is Enemy { IsDie: false }) return key;
                else if (seen.HasMainObject() || !seen.IsWalkable) break;
        return null;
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
