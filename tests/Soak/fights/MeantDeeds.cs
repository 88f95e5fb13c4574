using Engine;

/// <summary>Compares what a hero does with what the presses were meant for.</summary>
sealed class MeantDeeds
{
    /// <summary>So long after a press nothing comes of it any more.</summary>
    const double LongestSeconds = 1.3;

    /// <summary>A hero who has been free for so long doesn't step or strike because of that press any more.</summary>
    const double LongestFreeSeconds = 0.25;

    /// <summary>A hit comes from a press that was no longer ago.</summary>
    const double SecondsToHit = 0.8;

    /// <summary>A press of fewer seconds is a tap.</summary>
    const double ShotSeconds = 0.2;

    readonly GameDriver _driver;
    readonly Player _hero;
    readonly bool _hasMouse;
    readonly List<MeantPress> _open = [],
        _ended = [];

    /// <summary>Where each foe stands or has fallen, and since when, in real time.</summary>
    readonly Dictionary<Enemy, (Grid? Cell, double Since)> _foes = [];
    SeenRoom _now;
    float _struckFor;
    double _knownAt;

    /// <param name="now">The room as it is now.</param>
    public MeantDeeds(GameDriver driver, Player hero, bool hasMouse, SeenRoom now)
    {
        (_driver, _hero, _hasMouse, _now, _knownAt) = (driver, hero, hasMouse, now, now.At);
        Cell = hero.ThisGrid!; // He was put there.
        hero.MoveSystem.OnMoveStart += (_, cell) => SeeStep(cell);
        hero.HealthSystem.OnBeforeDamageTaken += SeeHit;
        hero.thisController.Told = words => Presses.LastOrDefault()?.Told.Add(words);
    }

    public List<MeantPress> Presses { get; } = [];

    public int Hits { get; private set; }

    /// <summary>
    /// Where the player believes the hero to be. He knows at once where his own steps lead, and notices anything else
    /// only later.
    /// </summary>
    public Grid Cell { get; private set; }

    /// <summary>What the hero does without a press that fits comes from the newest one.</summary>
    MeantPress? Newest => Presses.FindLast(static press => press.EndedAt is not null);

    public void Add(MeantPress press)
    {
        press.Before = _now;
        Presses.Add(press);
        _open.Add(press);
    }

    /// <summary>Called after each picture.</summary>
    public void Step(SeenRoom now)
    {
        double last = _now.At;
        _now = now;
        if (_hero.ThisGrid is not { } cell || cell == Cell)
            _knownAt = now.At;
        else if (now.At > _knownAt + MeantHand.ReactionSeconds)
            Cell = cell;
        float struckFor =
            _hero.CurrentState == CharacterState.Attacking ? _hero.TimeInCurrentAction : float.PositiveInfinity;
        if (struckFor < _struckFor && struckFor <= now.At - last + Clock.Slack)
            SeeBlow();
        _struckFor = struckFor;
        foreach (Enemy foe in _foes.Keys.Concat(now.Foes.Keys).ToArray())
        {
            Grid? stands = foe.IsDie ? null : foe.ThisGrid;
            if (!_foes.TryGetValue(foe, out var known) || known.Cell != stands)
                _foes[foe] = (stands, now.At);
        }
        foreach (MeantPress press in _ended)
            press.After = now;
        _ended.Clear();
        foreach (MeantPress press in _open.ToArray())
            if (now.At > press.At + LongestSeconds)
                EndWithoutDeed(press);
            else if (press.EndedAt < now.At && press == Presses[^1] && _hero.IsActionEnable() && press.FreeAt is null)
                (press.FreeAt, press.WasPossible) = (now.At, IsPossible(press));
            else if (press.Wish != Wish.Go && now.At > press.FreeAt + LongestFreeSeconds)
                EndWithoutDeed(press);
    }

    void SeeStep(Grid cell)
    {
        if (_hero.PrevGrid is not { } from || cell == from)
            return;
        if ((_open.FindLast(IsFor) ?? Newest) is not { } press)
            return;
        bool wasRed = _now.IsRed(from),
            isRed = _now.IsRed(cell),
            isMeant = press.Wish switch
            {
                Wish.Strike => false,
                Wish.Step => press.Goal == cell && (!isRed || wasRed || press.Seen.IsRed(cell)),
                Wish.Flee => press.Goal == cell || !isRed,
                _ => !isRed || wasRed,
            };
        if (isMeant)
            Cell = cell;
        Outcome outcome =
            isMeant ? Outcome.AsMeant
            : wasRed && !isRed ? Outcome.Saved
            : GameManager.Instance.CurrentRoom is { HasLivingEnemies: false } ? Outcome.AfterTheLast
            : Outcome.Astray;
        End(press, outcome, from, $"The hero stepped from {from} to {cell}{(isRed ? ", into red" : "")}.");

        bool IsFor(MeantPress one) =>
            one.Wish is Wish.Step or Wish.Flee && one.Goal == cell && (_hasMouse || one.From == from);
    }

    void SeeBlow()
    {
        // A press that is held shoots, and means nothing else yet.
        bool isShot = Presses is [.., { EndedAt: null } held] && _now.At > held.At + ShotSeconds;
        if (isShot || _hero.ThisGrid is not { } cell)
            return;
        Grid struck = cell;
        GridEntity? met = null;
        for (int far = 0; far < _hero.Data.attackDistance && met is null; far++)
            if (GridRepository.Instance.GetGridInDirection(struck, _hero.Direction) is { } next)
                (struck, met) = (next, next.GridEntity);
        string name = met is Enemy foe ? $"{foe.enemyType}" : met?.GetType().Name ?? "nobody",
            deed = $"The hero struck {name} on {struck} from {cell}.";
        MeantPress[] meant = [.. _open.Where(press => IsMeantFor(press, struck, met))];
        foreach (MeantPress press in meant)
            End(press, Outcome.AsMeant, cell, deed);
        if (meant.Length > 0 || Newest is not { } newest)
            return;
        // On a longer way the blow comes after the steps.
        if (newest is { Wish: Wish.Go, Outcome: Outcome.AsMeant } && met is not null)
            return;
        Outcome outcome =
            newest.Wish is Wish.Step or Wish.Flee ? Outcome.BlowForStep
            // A shot flies on past a foe who has fallen, until the wall stops it.
            : met is null or RoomWall ? Outcome.IntoTheAir
            : Outcome.Astray;
        End(newest, outcome, cell, deed);
    }

    static bool IsMeantFor(MeantPress press, Grid struck, GridEntity? met) =>
        press.Wish switch
        {
            Wish.Flee => false,
            // Whoever walks to a foe means to strike the one he meets.
            Wish.Step => met is Enemy && press.Goal == struck,
            _ => met is not null && (press.Foe == met || press.Goal == struck),
        };

    bool SeeHit(DamageInfo hit)
    {
        if (!WarningWatch.NeedsWarning(hit))
            return false;
        Hits++;
        double since = _driver.Game.Clock.RealTime - SecondsToHit;
        MeantPress? elsewhere = Presses.FindLast(press =>
                press.At > since && press.Outcome is (Outcome.Astray or Outcome.Misled)
            ),
            flight = Presses.FindLast(press => press.At > since && press.Wish == Wish.Flee);
        if (elsewhere is not null)
            elsewhere.WasHit = true;
        else if (flight is { Outcome: not Outcome.AsMeant } && IsFromHere(flight))
            flight.WasHit = true;
        return false;
    }

    /// <summary>
    /// A key counts from where the hero is. A click says itself where it leads, but who has left the red needn't flee.
    /// </summary>
    bool IsFromHere(MeantPress press) => _hasMouse && press.Wish != Wish.Flee || press.From == _hero.ThisGrid;

    bool IsPossible(MeantPress press) =>
        IsFromHere(press)
        && (
            press.Wish is Wish.Step or Wish.Flee
                ? press.Goal.IsFree && (press.Seen.IsRed(press.Goal) || !_now.IsRed(press.Goal))
                : press.Foe is null || press.Foe is { IsDie: false } foe && press.Goal.GridEntity == foe
        );

    /// <param name="from">Where the hero was when he did it.</param>
    void End(MeantPress press, Outcome outcome, Grid from, string deed)
    {
        // What follows from the first thing that went wrong counts no more.
        if (press.Outcome is not (null or Outcome.AsMeant or Outcome.InVain or Outcome.Nothing))
            return;
        // Into red it has gone astray, whatever the player believed.
        bool isIntoRed = _hero.ThisGrid is { } cell && _now.IsRed(cell) && !_now.IsRed(from),
            isMisled = outcome != Outcome.AsMeant && !_hasMouse && from != press.From && !isIntoRed;
        Close(press, isMisled ? Outcome.Misled : outcome, deed);
        // The newest decision counts, so it has replaced what was pressed before.
        foreach (MeantPress older in _open.Where(one => one.At < press.At).ToArray())
            EndWithoutDeed(older);
    }

    void EndWithoutDeed(MeantPress press) => Close(press, press.WasPossible ? Outcome.Nothing : Outcome.InVain, "");

    void Close(MeantPress press, Outcome outcome, string deed)
    {
        if (press.Foe is { } foe && _foes.TryGetValue(foe, out var known) && known.Cell != press.Goal)
            deed += $" {foe.enemyType} {(known.Cell is null ? "fell" : "left")} at {known.Since - press.At:0.00}.";
        (press.Outcome, press.Deed) = (outcome, deed);
        _open.Remove(press);
        _ended.Add(press);
    }
}
