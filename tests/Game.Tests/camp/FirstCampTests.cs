using Engine;
using Xunit;

public sealed class FirstCampTests
{
    [Fact]
    public void The_gate_wants_a_fire_first_and_then_says_where_it_leads_and_what_it_costs()
    {
        using GameDriver driver = Newcomer.Wake();
        GameManager play = driver.Find<GameManager>();
        play.SkipTutorialAndStartPrison();
        driver.StepUntil(() => driver.Find<TutorialManager>().IsRunningSequence, 10);
        CampPanelController panel = driver.Find<CampPanelController>(alsoInactive: true);
        List<CampDoor> doors = [];
        panel.Object.GetAllInChildren(doors, alsoInactive: true);
        SceneObject bag = doors.First(static door => door is { when: CampUnlock.Essentials, IsOfPanel: true }).Object;
        // As in a game that begins with this camp.
        panel.RefreshCampPanelVisibility();
        Assert.False(bag.IsOn);
        NewPlayer.Read(driver, TutorialStepType.CampArrival);
        Assert.True(bag.IsOn);
        driver.StepUntil(() => !play.InGamePlayPauseCheck() && !driver.Find<TutorialManager>().IsRunningSequence, 3);
        StairGate gate = driver.Find<StairGate>();
        gate.Interact(play.ActivePlayer);
        Assert.Equal(("캠프다! 그런데 불이 꺼졌네.", null), (driver.Find<SpeechBubbleUI>().messageText.Value, Sign()));
        // He may eat before he has learnt anything.
        driver.Find<CampPanelController>().OnClick_OpenSatietyCharge();
        driver.StepUntil(() => PopupCanvasManager.Instance.IsSatietyChargePopupOpen, 2);
        UIManager.Instance.CurrentOpenPopup.Close();

        var newcomer = new Newcomer(driver);
        newcomer.Until(() => Sign() is not null, 30);
        Assert.Equal(
            (true, false, "1. 지하 감옥 I\n입장 <sprite=icons/meat> 10"),
            (SaveLoadDataManager.Instance.IsCampBonfireInteractCompleted, play.onTransition, Sign())
        );
        Game.Of<Texts>().Language = Texts.English;
        driver.Run(0.1f);
        Assert.Equal("1. Dungeon I\nEnter <sprite=icons/meat> 10", Sign());
        newcomer.Until(() => play.onTransition, 30);
        // Nothing lies over the gate while he walks through.
        Assert.Equal((null, false), (Sign(), driver.Find<DungeonStagePanelController>(alsoInactive: true).Object.IsOn));
        driver.StepUntil(() => play is { CurrentState: GameManager.GameState.InRun, onTransition: false }, 20);
        driver.Run(0.5f);
        Assert.Equal(1, driver.Find<FixedCanvasManager>().canvasGroup.alpha);

        // Things nearby have their names, too.
        string? Sign()
        {
            var signs = new List<InGameMessageView>();
            driver.Game.Tree.Root.GetAllInChildren(signs);
            return signs.Find(static sign => sign.IsPersistent && sign.Value.Contains('\n'))?.Value;
        }
    }
}
