using System.Numerics;
using Engine;

/// <summary>
/// Two small pictures beside the hero, for players who have skipped the lessons: a short press makes a step, a long one
/// charges the skill. Each disappears once the player has done it. The first one comes back when he holds a key
/// although he must have wanted to walk, and the second one with each new hero.
/// </summary>
public sealed class PressSigns : Component
{
    const float GoSeconds = 0.25f,
        QuietSeconds = 2;

    /// <summary>
    /// With no enemy near, a player who holds a key for this long wants to walk. Where none is left at all that shows
    /// sooner: his skill would fly into an empty room.
    /// </summary>
    const float WalksSeconds = 1.4f,
        WalksInPeaceSeconds = 0.6f;

    /// <summary>A player who has made a step within this time knows how to walk.</summary>
    const float ForgetsSeconds = 30;

    /// <summary>
    /// Whoever has charged for so long didn't mean a tap. That is more than <see cref="Press"/> grants a slow hand,
    /// since these words are for taps that were too slow even for that.
    /// </summary>
    const float ChargesOnPurpose = 0.3f;

    /// <summary>After this many presses in vain the first picture comes back.</summary>
    const int Patience = 3;

    /// <summary>At an enemy within this distance the player may be aiming.</summary>
    const int NearCells = 5;

    /// <summary>How often each text is shown in all.</summary>
    const int TimesTold = 3;

    /// <summary>In the heat of a fight words are easily missed, so they don't all come in one.</summary>
    const float SecondsBetweenRed = 15;

    /// <summary>How long after the red a blow still belongs to it.</summary>
    const float LandsSeconds = 0.5f;

    /// <summary>
    /// Where the words begin to rise, in cells from the hero. So they end above the first picture, or below his feet,
    /// or a cell farther from him.
    /// </summary>
    const float Above = 1.1f,
        Below = -2.3f,
        FarAbove = Above + 1,
        FarBelow = Below - 1;

    const string HowToWalk = "settings.keys.step",
        HowToStrike = "lesson.strike",
        HoldLonger = "lesson.longer",
        HoldAgain = "lesson.stopped",
        StepAway = "lesson.away";

    public required PressSign tap,
        hold;

    Player _hero = null!; // Set when it is created.
    UntaughtPresses _untaught = null!; // Set when it is created.
    bool _isCharged,
        _wasReminded;

    /// <summary>Whether the hero charges, and whether he was stopped while the same key was down.</summary>
    bool _isCharging,
        _wasStopped;
    double _quietUntil,
        _quietOfRedUntil,
        _chargedInRedUntil;

    /// <summary>When the player began to hold a key, in game time; null while he holds none.</summary>
    double? _heldSince;

    bool KnowsHowToWalk => !Clock.IsRealOver(_untaught.WalkedAt + ForgetsSeconds);

    protected override void Created()
    {
        _hero = Object.NeedInParents<Player>();
        _untaught = Game.Own<UntaughtPresses>();
    }

    protected override void Enabled()
    {
        _hero.FizzledOut += TellWhy;
        _hero.HealthSystem.OnDamaged += TellOfRed;
    }

    protected override void Disabled()
    {
        _hero.FizzledOut -= TellWhy;
        _hero.HealthSystem.OnDamaged -= TellOfRed;
    }

    protected override void Update()
    {
        PlayerController keys = _hero.thisController;
        if (_hero.CurrentState == CharacterState.Moving)
            _untaught.WalkedAt = Clock.RealTime;
        if (!keys.IsPressed)
            _heldSince = null;
        else if (_heldSince is null)
        {
            _heldSince = Clock.Time;
            _wasReminded &= IsKnown(HowToWalk);
            _wasStopped = false;
        }
        // A step or a blow by another key ends the charge as well.
        _wasStopped |=
            _isCharging
            && keys.IsPressed
            && !_hero.IsHoldingActiveSkill
            && _hero is { CurrentState: CharacterState.Idle, IsFreeToStep: false };
        _isCharging = _hero.IsChargingActiveSkill;
        if (!_wasReminded && (_hero.HeldInVain >= Patience || WantsToWalk()))
            Remind();
        if (_hero is { IsChargingActiveSkill: true, IsWarned: true })
            _chargedInRedUntil = Clock.Time + LandsSeconds;
        bool isNew = !_untaught.HasUsedSkillOf(_hero.playerType);
        if (_untaught.IsNone && !isNew)
            return;
        GameManager game = GameManager.Instance;
        if (game.ActivePlayer != _hero || game.InGamePlayPauseCheck())
        {
            tap.Object.IsOn = hold.Object.IsOn = false;
            return;
        }
        ShowWanted(isNew);
        LookWhatHeDoes(keys);
    }

    /// <summary>
    /// Shows the first picture again, the first few times with words. After those it comes back only once for each
    /// hero, since some players hold a key on purpose.
    /// </summary>
    void Remind()
    {
        _wasReminded = true;
        _untaught.Expect(UntaughtPresses.Press.Tap);
        Tell(HowToWalk);
    }

    /// <summary>
    /// Called when the player lets go before the skill is charged. If there is nobody whom it could hit, he wanted to
    /// walk. Otherwise he must hold the key longer, unless the press was so short that it was meant as a step or blow.
    /// </summary>
    void TellWhy()
    {
        if (_wasStopped)
            Tell(HoldAgain);
        else if (!IsKnown(HowToWalk) && IsAlone(NearCells))
            Remind();
        else if (_hero is { CurrentState: CharacterState.Casting, TimeInCurrentAction: > ChargesOnPurpose })
            Tell(HoldLonger);
        else
            Tell(IsFoeAhead() ? HowToStrike : HowToWalk);
    }

    /// <summary>
    /// A player who was hit since he held on may believe that a hero who charges can't get away. Another key, or
    /// letting go beside him, is enough. Whoever strikes first and gets away with it needs no advice.
    /// </summary>
    void TellOfRed(DamageInfo hit)
    {
        bool heldOn = _hero.IsChargingActiveSkill && !Clock.IsOver(_chargedInRedUntil);
        if (heldOn && _hero.CurrentHp > 0 && Clock.IsOver(_quietOfRedUntil) && Tell(StepAway))
            _quietOfRedUntil = Clock.Time + SecondsBetweenRed;
    }

    /// <summary>
    /// Shows words at the hero, where the player is looking, but only the first few times. False when it is silent.
    /// </summary>
    bool Tell(string words)
    {
        // Lessons have words of their own, and speak of the skill in their own time.
        if (
            IsKnown(words)
            || !Clock.IsOver(_quietUntil)
            || TutorialManager.Instance is { HasRoutine: true } or { IsHoldInputAllowedInTutorial: false }
        )
            return false;
        _quietUntil = Clock.Time + QuietSeconds;
        ToldBefore.Keep(words);
        InGameMessageManager messages = InGameMessageManager.Instance;
        if (words == HowToWalk)
            messages.Advise(words, _hero, Above);
        // Above the hero the words may hide the enemy at whom he aims.
        else if (_hero.Direction == Direction.Up)
            messages.Advise(words, _hero, Below, Above, FarBelow, FarAbove);
        else
            messages.Advise(words, _hero, Above, Below, FarAbove, FarBelow);
        return true;
    }

    static bool IsKnown(string words) => ToldBefore.Times(words) >= TimesTold;

    void ShowWanted(bool isNew)
    {
        // Words that the hero says would hang in the same place.
        if (_untaught.Has(UntaughtPresses.Press.Tap))
            tap.Object.IsOn = !TutorialManager.Instance.IsRunningSequence;
        // The lessons speak of the skill in their own time.
        if (_untaught.Has(UntaughtPresses.Press.Hold) || (isNew && !TutorialManager.IsTutorialStage))
            hold.Object.IsOn = _hero is { UsesActiveSkillChargeBar: true, HasWhatSkillNeeds: true } && HasRoom();
        hold.OwnPress = _hero.IsChargingActiveSkill
            ? Math.Min(_hero.thisController.CurrentTotalChargeProgress, 1)
            : null;
    }

    /// <summary>Hides each picture once the player has done what it shows.</summary>
    void LookWhatHeDoes(PlayerController keys)
    {
        if (_untaught.Has(UntaughtPresses.Press.Tap) && _hero.CurrentState == CharacterState.Moving && !keys.IsOnErrand)
            Learn(UntaughtPresses.Press.Tap, tap);
        if (keys.IsChargeSkillReadyToRelease())
            _isCharged = true;
        else if (_isCharged && _hero.CurrentState == CharacterState.Attacking)
        {
            _isCharged = false;
            _untaught.UseSkillOf(_hero.playerType);
            Learn(UntaughtPresses.Press.Hold, hold);
        }
        else if (_hero.CurrentState == CharacterState.Idle)
            _isCharged = false;
    }

    /// <summary>
    /// Whether the player holds a key because he wants to walk: no enemy is near, and he doesn't seem to know how to
    /// walk.
    /// </summary>
    bool WantsToWalk() =>
        !(IsKnown(HowToWalk) && KnowsHowToWalk)
        && _heldSince is { } since
        && Clock.IsOver(since + (PlayerController.MayFight ? WalksSeconds : WalksInPeaceSeconds))
        && IsAlone(NearCells);

    /// <summary>
    /// False where the picture would hide somebody beside the hero, in the camp, where there are no enemies, and during
    /// lessons.
    /// </summary>
    bool HasRoom() =>
        SaveLoadDataManager.Instance.CurrentStage != StageType.Camp
        && !TutorialManager.Instance.IsRunningSequence
        && IsAlone(1);

    bool IsFoeAhead() =>
        _hero.ThisGrid is { } cell && Character.Ahead(cell, _hero.Direction) is { GridEntity: Character };

    bool IsAlone(int cells)
    {
        foreach (Grid cell in new CellSquare(_hero.ThisGrid, cells))
            if (cell.GridEntity is Character other && other != _hero)
                return false;
        return true;
    }

    void Learn(UntaughtPresses.Press press, PressSign sign)
    {
        _untaught.Learn(press);
        if (!sign.Object.IsOn)
            return;
        Vector2 size = sign.Object.LocalScale;
        sign.Object.ScaleTo(0, GoSeconds)
            .With(Ease.InBack)
            .OnCompleted(() => (sign.Object.IsOn, sign.Object.LocalScale) = (false, size));
    }
}
