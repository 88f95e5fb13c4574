/*
 * Plays several runs in a row and checks what the save keeps of how each one ended: the floor, the
 * boss, the falls to him, giving up and winning. It is one long story, in which each step builds
 * on the record that the step before has left, so the order can't be changed. Fall and GoHome
 * carry the game from one ending to the next camp.
 */
using Engine;
using Xunit;

/// <summary>Whoever talks about the player's last run knows how it has ended.</summary>
public sealed class LastRunTests : HazelsCamp
{
    static LastRunSave Known => Save.Local.lastRun;

    [Fact]
    public void Hazel_knows_where_he_fell_and_to_whom_also_after_a_restart()
    {
        WakeUp(karma: 0);
        GoOut();
        Fall(onFloor: 4);
        Assert.Equal((4, 0, ""), (Known.fellOn, Known.fellOnBefore, Known.boss));
        for (int falls = 1; falls <= 2; falls++)
        {
            GoOut();
            Fall(onFloor: StageManager.Instance.FloorsPerStage);
            // The first fall here still has floor 4 before it, and the second has floor 10, where
            // the first one happened.
            Assert.Equal((falls == 1 ? 4 : 10, "king-slime", falls), (Known.fellOnBefore, Known.boss, Known.bossFalls));
        }
        Driver.Dispose();
        Driver = Start();
        // The game has been started anew, so these numbers can only come from what was saved.
        Assert.Equal((10, 2), (Known.fellOn, Known.bossFalls));
        OpenShop();
        Assert.Contains("킹 슬라임", Shop.chatBalloon.chat.Value, StringComparison.Ordinal);
        GoOut();
        // Zeriz stands on the way to the same boss.
        Assert.Equal(2, new Guest(new()).Know(GuestFact.BossFalls));
        Known.route!.stageIndex++; // He has just been on it.
        Assert.Equal(0, new Guest(new()).Know(GuestFact.BossFalls));
        Run.RunEnd.GiveUp();
        GoHome();
        Assert.Equal((0, true, 0), (Known.fellOn, Known.isGivenUp, Known.bossFalls));
        GoOut();
        Run.GameClear();
        GoHome();
        Assert.Equal((0, false, 1), (Known.fellOn, Known.isGivenUp, Known.wins));
    }

    void Fall(int onFloor)
    {
        if (onFloor > 1)
        {
            // Floors are counted from 1 here and from 0 in the save. For floor 4 this sets 2, and
            // the move leads on to 3.
            Save.Progress.currentFloorInStage = onFloor - 2;
            Run.MoveToNextFloor();
            Driver.StepUntil(() => Save.CurrentFloorInStage == onFloor - 1 && !Run.InGamePlayPauseCheck(), 20);
        }
        Run.ActivePlayer.ForceKill();
        GoHome();
    }

    /// <summary>
    /// The condition also acts: at each step it clicks whichever confirm button can be pressed,
    /// until the hero is home and play goes on.
    /// </summary>
    void GoHome() =>
        Driver.StepUntil(
            () =>
            {
                ResultPanel panel = TransitionCanvasManager.Instance.resultPanel;
                foreach (Button goOn in new[] { panel.victoryConfirmButton, panel.defeatConfirmButton })
                    if (goOn is { Object.IsActive: true, isPressable: true })
                        Driver.Click(goOn);
                return Whereabouts.IsHome && !Run.InGamePlayPauseCheck();
            },
            30
        );
}
