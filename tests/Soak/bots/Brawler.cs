using Engine;

/// <summary>
/// Plays a hero like somebody who knows his strengths: goes to the nearest foe and strikes, and uses the skill when a
/// foe stands in line and it is worth it. It never flees.
/// </summary>
sealed class Brawler(GameDriver driver, Player hero, Random chance)
{
    const double TapSeconds = 0.03;

    readonly NearestWay _way = new();
    readonly SkillSense _skill = new(chance);
    Key? _held;
    double _until;

    public void Step()
    {
        double now = driver.Game.Clock.RealTime;
        if (now < _until)
            return;
        if (_held is { } key)
        {
            driver.KeyUp(key);
            _held = null;
            return;
        }
        if (hero is not { CurrentState: CharacterState.Idle, ThisGrid: { } cell })
            return;
        (Key way, double seconds) = _skill.Aim(hero, cell) ?? (Towards(cell), TapSeconds);
        driver.KeyDown(way);
        _held = way;
        _until = now + seconds;
    }

    Key Towards(Grid cell)
    {
        // On ice a bot that always takes the shortest way slides past its goal again and again.
        if (chance.Next(12) > 0 && (StrikeFrom(cell) ?? _way.Find(cell, at => StrikeFrom(at) is not null)) is { } way)
            return way;
        return NearestWay.Any(chance);
    }

    static Key? StrikeFrom(Grid cell)
    {
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            if (NearestWay.At(cell, x, y)?.GridEntity is Enemy { IsDie: false })
                return key;
        return null;
    }
}
