using System.Numerics;
using Engine;

/// <summary>
/// Two small pictures beside the hero, for whoever skipped the lessons: a short press steps, a long one charges his
/// skill. Each goes once he has done it. The first one comes back for whoever holds and holds, and gets nowhere or
/// strikes where nobody is, the second one with each new hero.
/// </summary>
public sealed class PressSigns : Component
{
    const float GoSeconds = 0.25f,
        WordSeconds = 4,
        WalksSeconds = 1.2f,
        ForgetsSeconds = 30;
    const int Patience = 3,
        NearCells = 5;

    public required PressSign tap,
        hold;

    Player? _hero;
    UntaughtPresses _untaught = null!; // Set when it is created.
    bool _isCharged,
        _wasReminded;

    /// <summary>Game time; null while he holds nothing.</summary>
    double? _heldSince;

    protected override void Created()
    {
        _hero = Object.GetInParents<Player>();
        _untaught = Game.Own<UntaughtPresses>();
    }

    protected override void Update()
    {
        if (_hero is not { thisController: var keys } hero)
            return;
        if (hero.CurrentState == CharacterState.Moving)
            _untaught.WalkedAt = Clock.RealTime;
        _heldSince = keys.isCharging ? _heldSince ?? Clock.Time : null;
        if (!_wasReminded && (hero.HeldInVain >= Patience || WantsToWalk(hero)))
            Remind();
        bool isNew = !_untaught.HasUsedSkillOf(hero.playerType);
        if (_untaught.IsNone && !isNew)
            return;
        GameManager game = GameManager.Instance;
        if (game.ActivePlayer != hero || game.InGamePlayPauseCheck())
        {
            tap.Object.IsOn = hold.Object.IsOn = false;
            return;
        }
        ShowWanted(hero, isNew);
        LookWhatHeDoes(hero, keys);
    }

    /// <summary>
    /// Once for each hero: others press so because they know better. The words, which cover a part of the room, come
    /// only once to each account.
    /// </summary>
    void Remind()
    {
        const string Words = "settings.keys.step";
        _wasReminded = true;
        _untaught.Expect(UntaughtPresses.Press.Tap);
        if (!KnowsHowToWalk && RewardUses.Shown.TryAdd(Words, 1))
            PopupCanvasManager.InstanceOrNone?.ShowSystemMessage(Words, WordSeconds);
    }

    void ShowWanted(Player hero, bool isNew)
    {
        // What he says hangs over his head, too.
        if (_untaught.Has(UntaughtPresses.Press.Tap))
            tap.Object.IsOn = !TutorialManager.Instance.IsRunningSequence;
        // The lessons speak of it in their own time.
        if (_untaught.Has(UntaughtPresses.Press.Hold) || (isNew && !TutorialManager.IsTutorialStage))
            hold.Object.IsOn = hero is { UsesActiveSkillChargeBar: true, HasWhatSkillNeeds: true } && HasRoom(hero);
    }

    void LookWhatHeDoes(Player hero, PlayerController keys)
    {
        if (_untaught.Has(UntaughtPresses.Press.Tap) && hero.CurrentState == CharacterState.Moving && !keys.IsOnErrand)
            Learn(UntaughtPresses.Press.Tap, tap);
        if (keys.IsChargeSkillReadyToRelease())
            _isCharged = true;
        else if (_isCharged && hero.CurrentState == CharacterState.Attacking)
        {
            _isCharged = false;
            _untaught.UseSkillOf(hero.playerType);
            Learn(UntaughtPresses.Press.Hold, hold);
        }
        else if (hero.CurrentState == CharacterState.Idle)
            _isCharged = false;
    }

    bool KnowsHowToWalk => !Clock.IsRealOver(_untaught.WalkedAt + ForgetsSeconds);

    /// <summary>There is nobody for whom he would charge or shoot, and he hasn't walked for long.</summary>
    bool WantsToWalk(Player hero) =>
        !KnowsHowToWalk && _heldSince is { } since && Clock.IsOver(since + WalksSeconds) && IsAlone(hero, NearCells);

    /// <summary>
    /// The sign covers nobody beside the hero, and says nothing where there is no foe or somebody talks.
    /// </summary>
    static bool HasRoom(Player hero) =>
        SaveLoadDataManager.Instance.CurrentStage != StageType.Camp
        && !TutorialManager.Instance.IsRunningSequence
        && IsAlone(hero, 1);

    static bool IsAlone(Player hero, int cells)
    {
        foreach (Grid cell in new CellSquare(hero.ThisGrid, cells))
            if (cell.GridEntity is Character other && other != hero)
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
