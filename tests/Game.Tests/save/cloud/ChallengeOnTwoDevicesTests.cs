using Engine;
using OutGame.Auth;
using Xunit;

/// <summary>A challenge waits on one device while he plays on the other one.</summary>
public sealed class ChallengeOnTwoDevicesTests : TwoDevices
{
    public ChallengeOnTwoDevicesTests()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
    }

    /// <summary>He closes the game in the challenge. The next start there begins anew with the laptop's save.</summary>
    [Fact]
    public void A_challenge_waits_at_home_though_he_has_played_on_the_laptop_meanwhile()
    {
        BeginChallenge();
        GoTo(Laptop);
        Enter();
        GiveUp();
        Run.Waking.Come(hasFallen: true);
        Driver.Run(8);
        Devices.Close(Driver);
        var passage = new AccountPassage();
        Driver = Start(Home, passage);
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        Devices.Close(Driver);
        Driver = Start(Home, passage);
        Assert.True(Run.TryGetChallengeContinueInfo(out _));
    }

    void BeginChallenge()
    {
        Driver.WaitForPlay();
        Assert.True(Run.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
    }
}
