/*
 * Follows a new player through his first visit to the camp: the opening words, the unlit fire, the
 * blessing statue and the gate to the first dungeon. The constructor skips the tutorial before the
 * camp and stops as soon as the lesson sequence runs, so a test begins while the first words are
 * still to be read. Some tests end these words with a tap or key of their own to see what else
 * that input does, others call ListenToFirstWords to get past them. Where a longer stretch has to
 * be played, a Newcomer plays it until a condition holds.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Somebody comes to the camp for the first time.</summary>
public sealed class FirstCampTests : IDisposable
{
    readonly GameDriver _driver = Newcomer.Wake();
    readonly GameManager _play;

    public FirstCampTests()
    {
        _play = _driver.Find<GameManager>();
        _play.SkipTutorialAndStartPrison();
        // Waits only for the start of the sequence, not for its end.
        _driver.StepUntil(() => Lessons.IsRunningSequence, 10);
    }

    TutorialManager Lessons => _driver.Find<TutorialManager>();

    /// <summary>The sign over the gate. It has two lines, and the names of things nearby have one.</summary>
    string? Sign =>
        _driver.FindAll<InGameMessageView>().Find(static sign => sign.IsPersistent && sign.Value.Contains('\n'))?.Value;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void His_bag_comes_with_the_first_words()
    {
        // The panel may still be switched off at this point, so inactive objects are searched as
        // well.
        CampPanelController panel = _driver.Find<CampPanelController>(alsoInactive: true);
        List<CampDoor> doors = [];
        panel.Object.GetAllInChildren(doors, alsoInactive: true);
        // The bag is found by its unlock condition and by belonging to the panel, not by its name.
        SceneObject bag = doors.First(static door => door is { when: CampUnlock.Essentials, IsOfPanel: true }).Object;
        // A game that begins with this camp asks at once which doors it has.
        panel.RefreshCampPanelVisibility();
        // The refresh must not bring the bag early; only reading the arrival words does.
        Assert.False(bag.IsOn);
        NewPlayer.Read(_driver, TutorialStepType.CampArrival);
        Assert.True(bag.IsOn);
    }

    [Fact]
    public void The_click_that_ends_his_words_on_the_fire_leads_there()
    {
        CampFire fire = _driver.Find<CampFire>();
        // Gives the words time to appear, so that the next tap is the one that ends them.
        _driver.Run(3);
        _driver.Tap(_driver.Find<Camera>().ToCanvas(fire.Object.Position), finger: InputEvent.Mouse);
        // One tap does two things: it ends the words and sends him to the fire, which he lights on
        // arrival.
        _driver.StepUntil(() => fire.IsLit, 4);
    }

    /// <summary>As in a run, only a click of its own leads him on.</summary>
    [Theory]
    [InlineData(0.08f, false)]
    [InlineData(0.4f, true)]
    public void A_double_click_that_ends_his_words_sends_him_nowhere(float between, bool isSent)
    {
        Player hero = _play.ActivePlayer;
        _driver.Run(3);
        Grid from = hero.ThisGrid;
        // Two cells to his right, so a walk there shows as a change of his cell.
        Vector2 ground = _driver.Find<Camera>().ToCanvas(new(from.x + 2, from.y));
        _driver.Tap(ground, finger: InputEvent.Mouse);
        _driver.Run(between);
        _driver.Tap(ground, finger: InputEvent.Mouse);
        _driver.Run(1);
        // The lesson is over in both cases. After 0.08 seconds the second tap still belongs to the
        // first; after 0.4 it counts on its own and he walks.
        Assert.Equal((TutorialStepType.None, isSent), (Lessons.CurrentStep, hero.ThisGrid != from));
    }

    [Theory]
    [InlineData(0.08f, false)]
    [InlineData(0.5f, true)]
    public void A_key_pressed_twice_that_ends_his_words_uses_nothing_beside_him(float between, bool isUsed)
    {
        _driver.Run(3);
        Grid statue = _driver.Find<Alter>().ThisGrid;
        // Beside the statue, a press of Space that counts would open the blessing popup.
        _play.ActivePlayer.TeleportToGrid(GridRepository.Instance.GetGridAt(statue.pos + new Vector2Int(-1, 0)));
        _driver.Press(Key.Space);
        _driver.Run(between);
        _driver.Press(Key.Space);
        _driver.Run(1);
        // The first press ends the words. Only a second one that comes half a second later may
        // reach the statue.
        Assert.Equal(
            (TutorialStepType.None, isUsed),
            (Lessons.CurrentStep, _driver.Find<UIManager>().CurrentOpenPopup is BlessBingoPopup)
        );
    }

    [Fact]
    public void The_gate_wants_a_fire_first()
    {
        ListenToFirstWords();
        _driver.Find<StairGate>().Interact(_play.ActivePlayer);
        // While the fire is out the hero speaks instead of entering, and the gate has no sign.
        Assert.Equal(("캠프다! 그런데 불이 꺼졌네.", null), (_driver.Find<SpeechBubbleUI>().messageText.Value, Sign));
        // New players may eat before any lesson.
        _driver.Find<CampPanelController>().OnClick_OpenSatietyCharge();
        _driver.StepUntil(() => PopupCanvasManager.Instance.IsSatietyChargePopupOpen, 2);
    }

    /// <summary>The statue has nothing more for him.</summary>
    [Fact]
    public void Whoever_has_taken_his_blessing_before_he_lights_the_fire_is_led_to_the_gate()
    {
        ListenToFirstWords();
        _driver.Find<Alter>().Interact(_play.ActivePlayer);
        // The newcomer goes on by himself until the fire is lit, for thirty seconds at most.
        new Newcomer(_driver, new(1)).Until(() => SaveLoadDataManager.Instance.IsCampBonfireInteractCompleted, 30);
        _driver.Run(0.1f);
        // The goal and the pointer lead to the gate. The pointer to the blessing has no target,
        // because he already took it.
        Assert.Equal(
            ("Tutorial_Guide_NextArea", _driver.Find<StairGate>().Object, null),
            (
                _driver.Find<PopupCanvasManager>().tutorialMilestoneUI.GetCurrentStageClearQuestKey(),
                _play.ActivePlayer.exitDirectionGuide.elevatorPointer.Target,
                _play.ActivePlayer.exitDirectionGuide.blessingPointer.Target
            )
        );
    }

    [Fact]
    public void Beside_a_fire_the_gate_says_where_it_leads_and_what_it_costs()
    {
        ListenToFirstWords();
        var newcomer = new Newcomer(_driver, new(1));
        // The sign comes only after the fire, which the next check confirms together with its
        // text.
        newcomer.Until(() => Sign is not null, 30);
        Assert.Equal(
            (true, false, $"1. 지하 감옥 I\n입장 <sprite=icons/meat> {RunEntry.Price}"),
            (SaveLoadDataManager.Instance.IsCampBonfireInteractCompleted, _play.onTransition, Sign)
        );
        // A sign that is already up has to change its language too, without being opened anew.
        Game.Of<Texts>().Language = Texts.English;
        _driver.Run(0.1f);
        Assert.Equal($"1. Dungeon I\nEnter <sprite=icons/meat> {RunEntry.Price}", Sign);
        newcomer.Until(() => _play.onTransition, 30);
        // Nothing lies over the gate while he walks through.
        Assert.Equal((null, false), (Sign, _driver.Find<DungeonStagePanelController>(alsoInactive: true).Object.IsOn));
        // The run has begun only when its state is set and the transition has ended; the faded
        // panels get another half second.
        _driver.StepUntil(() => _play is { CurrentState: GameManager.GameState.InRun, onTransition: false }, 20);
        _driver.Run(0.5f);
        Assert.Equal(1, _driver.Find<FixedCanvasManager>().canvasGroup.alpha);
    }

    void ListenToFirstWords()
    {
        NewPlayer.Read(_driver, TutorialStepType.CampArrival);
        // Reading ends the step, but play can stay paused a little longer, and he couldn't use
        // anything until then.
        _driver.StepUntil(() => !_play.InGamePlayPauseCheck() && !Lessons.IsRunningSequence, 3);
    }
}
