/*
 * Plays the raid of two heroes with a full game and server. The constructor enters the mode and
 * walks north until the boss is there and its clock runs, so each test begins in the middle of the
 * fight with the first hero. The tests then let a hero fall, the time run out or the victory come,
 * and read the outcome from the static party and the game manager. xUnit makes a new object for
 * each test, so each has its own game, which Dispose closes.
 */
using System.Collections;
using Engine;
using Xunit;
using Party = BorderBlockadePartyRuntime;

public sealed class RaidPartyTests : IDisposable
{
    readonly ModeGame _game = new();

    public RaidPartyTests()
    {
        _game.Enter(GameModeType.BorderBlockade);
        // The boss comes when the hero has crossed the bridge.
        _game.Driver.StepUntil(
            () =>
            {
                if (!ModeGame.Run.InGamePlayPauseCheck())
                    _game.Driver.Press(Key.W);
                return Boss is not null;
            },
            60
        );
        // It isn't enough that the boss has been spawned: the tests compare times, so they may
        // start only when its clock runs.
        _game.Driver.StepUntil(() => Boss is { Time.IsRunning: true }, 20);
    }

    /// <summary>
    /// Looked up anew at each call; null as long as there is no room or no boss among its enemies,
    /// which is what the constructor waits on.
    /// </summary>
    static EnemyBoss? Boss => ModeGame.Run.CurrentRoom?.SpawnedEnemies.OfType<EnemyBoss>().FirstOrDefault();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_next_hero_takes_over_where_the_boss_was_called()
    {
        Assert.Equal([PlayerType.Warrior, PlayerType.Mage], Party.CurrentParty);
        Assert.Equal(60, Party.TotalBattleDurationSeconds);
        _game.Driver.Run(5);
        // About 55 of 60 seconds should be left after 5; the range allows for the steps that
        // passed before the test began.
        Assert.InRange(Party.TotalTimeRemaining, 50, 56);
        // Asked for before the fall, so that the place can be compared with where the second hero
        // stands afterwards.
        ModeGame.Run.CurrentRoom.TryGetBorderBlockadePartyRespawnPosition(out System.Numerics.Vector3 place);
        LoseFirstHero();
        Assert.Equal((PlayerType.Mage, 1), (ModeGame.Run.currentPlayerType, Party.ActiveIndex));
        // The rest of the first hero's time is lost: the second one has only his own half.
        Assert.Equal(30, MathF.Round(Party.TotalTimeRemaining));
        Assert.False(ModeGame.Run.InGamePlayPauseCheck());
        Assert.InRange(System.Numerics.Vector3.Distance(place, ModeGame.Run.ActivePlayer.ThisGrid.vector3Pos), 0, 3);
        // The mage only stands in for the raid: the saved choice of hero must stay the warrior.
        Assert.Equal(PlayerType.Warrior, ModeGame.Save.GetSavedPlayerType());
    }

    [Fact]
    public void An_attack_on_the_first_hero_ends_with_him()
    {
        bool hasStopped = false;
        // The strike waits 60 seconds, but the change of heroes may take 10 at most. The finally
        // block can therefore only have run because the action was stopped, not because it came to
        // its end.
        Boss.aiMachine.RunAction(Co_Strike());
        LoseFirstHero();
        Assert.True(hasStopped);
        IEnumerator Co_Strike()
        {
            try
            {
                yield return Wait.Seconds(60);
            }
            finally
            {
                hasStopped = true;
            }
        }
    }

    [Fact]
    public void When_the_last_hero_has_fallen_it_is_over()
    {
        int ended = 0;
        Party.OnEnded += () => ended++;
        LoseFirstHero();
        ModeGame.Run.ActivePlayer.ForceKill();
        // In a raid Confirm reads the final score whatever isVictory says, so this is the score
        // and no reward.
        Assert.Equal("0", _game.Confirm(isVictory: false));
        // The end is told once, although the first fall was reported twice and a second hero fell
        // after it.
        Assert.Equal((1, false), (ended, Party.IsActive));
        Assert.Equal(PlayerType.Warrior, ModeGame.Run.currentPlayerType);
    }

    [Fact]
    public void A_victory_that_was_claimed_isnt_lost_by_time()
    {
        ModeGame.Run.GameClear();
        Assert.True(ModeGame.Run.Victory.IsAwaitingConfirm);
        ModeGame.Run.HandleBorderBlockadeTimeoutFailure();
        Assert.True(ModeGame.Run.Victory.IsAwaitingConfirm);
    }

    [Fact]
    public void Corrosion_takes_one_after_the_other()
    {
        // He can't be killed now, so the change must come from the raid itself. 40 seconds are
        // more than the 30 that one hero has.
        ModeGame.Run.ActivePlayer.HealthSystem.SetCheatImmortal(true);
        _game.Driver.StepUntil(() => Party.IsSwitching, 40);
        _game.Driver.StepUntil(() => !Party.IsSwitching, 10);
        Assert.Equal((PlayerType.Mage, 1), (ModeGame.Run.currentPlayerType, Party.ActiveIndex));
        // Set again, because the active player is now another hero.
        ModeGame.Run.ActivePlayer.HealthSystem.SetCheatImmortal(true);
        Assert.Equal("0", _game.Confirm(isVictory: false));
        Assert.False(Party.IsActive);
    }

    /// <summary>
    /// Returns only when the change is over, so callers find the second hero active. The change has
    /// to be under way right after the fall, and the second report must not start another.
    /// </summary>
    void LoseFirstHero()
    {
        Player first = ModeGame.Run.ActivePlayer;
        first.ForceKill();
        ModeGame.Run.HandlePlayerDefeat(first); // The same fall, told a second time.
        Assert.True(Party.IsSwitching);
        _game.Driver.StepUntil(() => !Party.IsSwitching, 10);
    }
}
