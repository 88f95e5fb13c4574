using System.Numerics;
using Engine;

/// <summary>
/// Lists the blows that were meant for the hero: those that strike a cell on which he has stood while it was red, and
/// all that hit him.
/// </summary>
sealed class BlowLog
{
    /// <summary>The areas of one blow hit for so long, and some more than once.</summary>
    const double BlowSeconds = 0.3;

    /// <summary>How near the middle of a cell an area has to reach to strike it, in cells.</summary>
    const float Near = 0.1f;

    const string Nameless = "a blow";

    /// <summary>A red that ends sooner without a blow was broken off.</summary>
    const double ShortestSeconds = 0.55;

    readonly List<Aim> _aims = [];
    readonly List<AttackCollider> _areas = [];
    readonly List<ModuleExecutor> _flights = [];
    readonly GameDriver _driver;
    readonly WarningWatch _watch;
    readonly Player _hero;

    public BlowLog(GameDriver driver, WarningWatch watch, Player hero)
    {
        (_driver, _watch, _hero) = (driver, watch, hero);
        hero.HealthSystem.OnBeforeDamageTaken += Hit;
    }

    public List<Blow> Blows { get; } = [];

    double Now => _driver.Game.Clock.Time;

    /// <summary>Called after each step.</summary>
    public void Step()
    {
        if (_hero.ThisGrid is { } cell && _watch.DangerOf(cell.x, cell.y) is { } seconds)
            AimAt(cell, Now - seconds);
        foreach (Aim aim in _aims)
            if (Red.LiesOn(aim.Cell))
                aim.Until = Now;
        for (int i = _aims.Count - 1; i >= 0; i--)
            if (_watch.ShownSince(_aims[i].Cell) != _aims[i].Since)
            {
                if (!_aims[i].IsOver)
                    Miss(_aims[i]);
                _aims.RemoveAt(i);
            }
        if (_aims.Count == 0)
            return;
        _areas.Clear();
        _flights.Clear();
        _driver.Game.Tree.Root.GetAllInChildren(_areas);
        _driver.Game.Tree.Root.GetAllInChildren(_flights);
        foreach (AttackCollider area in _areas)
            if (area.Attack is { } attack && area.Attacker?.Faction != Faction.Player)
                Strike(attack, at => Covers(area, at));
        foreach (ModuleExecutor flight in _flights)
            if (
                flight.OwnerCharacter is Enemy
                && flight.Object.Need<CircleShape>().IsOn
                && flight.HittingAttack is { behaviorModule: ProjectileBehaviorModule } shot
            )
                Strike(shot, at => Vector2.Distance(flight.Object.Position, at) < 0.5f);
    }

    /// <summary>
    /// Nothing has struck the cell. Whoever dashes strikes where he ends, and some bosses strike only who stands there.
    /// </summary>
    void Miss(Aim aim)
    {
        double seconds = aim.Until - aim.Since;
        if (aim.Beside is { } elsewhere)
            Blows.Add(elsewhere);
        else if (seconds > ShortestSeconds)
            Blows.Add(new(Nameless, Now) { WarnedSeconds = seconds });
    }

    void AimAt(Grid cell, double since)
    {
        if (_aims.Find(aim => aim.Since == since) is { } known)
            known.Cell = cell;
        else
            _aims.Add(new(since) { Cell = cell, Until = since });
    }

    void Strike(AttackData attack, Predicate<Vector2> covers)
    {
        foreach (Aim aim in _aims)
            if (!aim.IsOver)
            {
                var blow = new Blow(attack.Name, Now) { WarnedSeconds = Now - aim.Since };
                aim.IsOver = covers(new(aim.Cell.x, aim.Cell.y));
                if (!aim.IsOver)
                    aim.Beside ??= _watch.DangerOf(aim.Cell.x, aim.Cell.y) is null ? null : blow;
                else if (Latest(attack) is null)
                    Blows.Add(blow);
            }
    }

    bool Covers(AttackCollider area, Vector2 place)
    {
        foreach (Shape shape in new Shape?[] { area.Object.Get<BoxShape>(), area.Object.Get<CircleShape>() })
            if (
                shape is { IsOn: true }
                && Vector2.Distance(_driver.Game.Contacts.ClosestPoint(shape, place), place) < Near
            )
                return true;
        return false;
    }

    bool Hit(DamageInfo hit)
    {
        if (!WarningWatch.NeedsWarning(hit))
            return false;
        string by = hit.AttackData?.Name ?? Nameless;
        if (Latest(hit.AttackData) is { } known)
        {
            known.HasHit = true;
            return false;
        }
        double? since = _watch.ShownSince(_hero.ThisGrid) ?? _watch.ShownSince(_hero.PrevGrid);
        foreach (Aim aim in _aims)
            if (aim.Since == since)
                aim.IsOver = true;
        Blows.Add(new(by, Now) { HasHit = true, WarnedSeconds = Now - since });
        return false;
    }

    /// <summary>The blow of that attack that still lasts.</summary>
    Blow? Latest(AttackData? attack) =>
        Blows.FindLast(blow => blow.Attack == (attack?.Name ?? Nameless) && Now - blow.At < BlowSeconds);

    public sealed class Blow(string attack, double at)
    {
        public string Attack => attack;
        public double At => at;
        public bool HasHit { get; set; }

        /// <summary>From the first red on the hero's cell to the blow; null without any red.</summary>
        public double? WarnedSeconds { get; init; }
    }

    /// <summary>A red in which the hero has stood. Its blow may still come.</summary>
    sealed class Aim(double since)
    {
        public double Since => since;
        public required Grid Cell { get; set; }
        public bool IsOver { get; set; }

        /// <summary>When the red was seen last.</summary>
        public double Until { get; set; }

        /// <summary>What has struck elsewhere meanwhile.</summary>
        public Blow? Beside { get; set; }
    }
}
