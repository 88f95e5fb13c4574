/// <summary>
/// Leads the hero through one room as a player would: he fights, answers what he is asked, and looks around before he
/// leaves.
/// </summary>
sealed class Crossing
{
    const int StepsBetweenLooks = 4,
        StepsBetweenGoals = 30;

    /// <summary>A pot or a second wall may stand before the elevator that he sees.</summary>
    const double LongestWaySeconds = 30;

    readonly GameDriver _driver;
    readonly RoomController _room;
    readonly Visitor _visitor;
    readonly WarningWatch _watch;
    readonly Func<bool> _isCareful;
    bool _hasLooked;
    double _nextSecond;

    /// <summary>Until when he looks for the best way out; null before he wants to leave.</summary>
    double? _leaving;

    /// <param name="isCareful">Asked once a second whether he pays attention to warnings now.</param>
    public Crossing(
        GameDriver driver,
        RoomController room,
        Player hero,
        Visitor visitor,
        Random chance,
        Func<bool> isCareful
    )
    {
        _driver = driver;
        _room = room;
        _visitor = visitor;
        _isCareful = isCareful;
        _watch = new(driver, hero);
        Fighter = new(driver, _watch, isCareful: true, chance);
        visitor.Forget();
        _hasLooked = chance.Next(2) == 0;
    }

    public Duelist Fighter { get; }

    /// <summary>Makes the player's next move. Called after each step of the game.</summary>
    public void Act(long step)
    {
        if (step % StepsBetweenLooks == 0)
            _watch.Step();
        if (
            UIManager.Instance.CurrentOpenPopup is not null
            || KarmaManager.InstanceOrNone is { Choices.IsAsking: true }
        )
        {
            Fighter.LetGo();
            _visitor.Answer();
            return;
        }
        if (_driver.Find<GameManager>().InGamePlayPauseCheck())
            return;
        if (_driver.Game.Clock.RealTime > _nextSecond)
        {
            _nextSecond = _driver.Game.Clock.RealTime + 1;
            Fighter.IsCareful = _isCareful();
        }
        if (_room.IsCleared && step % StepsBetweenGoals == 0)
        {
            // In every other room he breaks open what is walled up.
            if (!_hasLooked)
                WaysOn.BreakIn(_room);
            _hasLooked = true;
            Fighter.Goal = _visitor.Goal(_room) ?? WayOut();
        }
        else if (!_room.IsCleared)
            Fighter.Goal = PlaceOfHidden();
        Fighter.Step();
    }

    /// <summary>Where to go while nobody is there: some bosses come only when he is near their place.</summary>
    Grid? PlaceOfHidden() =>
        !_room.HasLivingEnemies && _room.EnemySpawnDatas is [var foe, ..]
            ? GridRepository.Instance.CellAt(foe.SpawnPos)
            : null;

    Grid? WayOut()
    {
        double now = _driver.Game.Clock.RealTime;
        _leaving ??= now + LongestWaySeconds;
        return WaysOn.Exit(_room, seeksElevator: now < _leaving);
    }
}
