using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

/// <summary>From the title into the camp, on the real server.</summary>
public sealed class TitleTests : IDisposable
{
    readonly TitleGame _starts = new();

    public void Dispose() => _starts.Dispose();

    /// <summary>The guest book comes by itself, or at once with a tap.</summary>
    [Theory]
    [InlineData(true, false, 0.5f)]
    [InlineData(false, false, 1.7f)]
    [InlineData(true, true, 0.5f)]
    public void Who_is_new_agrees_once_and_is_in(bool taps, bool isCut, float bookSeconds)
    {
        string? uid;
        using (GameDriver driver = _starts.Start("0.Boot"))
        {
            driver.Server.IsCut = isCut;
            driver.StepUntil(() => driver.Game.Scenes.Find<TitleIndicator>() is { start.Object.IsActive: true }, 2);
            // The castle comes out of the dark.
            driver.Run(0.25f);
            double seen = driver.Game.Clock.RealTime;
            if (taps) driver.Tap(new(540, 960));
            driver.StepUntil(() => driver.Game.Scenes.Find<TitleTermsPopupController>() is not null, 2);
            Assert.InRange(driver.Game.Clock.RealTime - seen, 0, bookSeconds);
            driver.Run(0.3f);
            double pressed = driver.Game.Clock.RealTime;
            driver.Click(driver.Find<TitleTermsPopupController>().agreeAllAndStartButton);
            driver.StepUntil(() => TitleGame.IsInCamp, 3);
            // All that he waits for, but for his own look at the castle.
            Assert.InRange(seen + driver.Game.Clock.RealTime - pressed, 0, 3);
            driver.Server.IsCut = false;
            driver.StepUntil(() => AuthManager.Instance!.IsServerSessionReady && !DeferredTermsConsent.HasPending, 90); // Part of every game.
            uid = TitleGame.Uid;
            Assert.Equal("1", driver.Ask(ct => BackendClients.Auth.GetMyOpsProfileAsync(ct)).termsAcceptedTermsVersion);
            driver.FinishSaving();
            Assert.Equal(uid, driver.Find<SaveLoadDataManager>().LocalOwnerUid);
        }
        Assert.Equal("1.Game", StartScene.Choose(_starts.Disk));
        // A restart leads on without a press.
        using GameDriver again = _starts.Start("0.Boot");
        again.StepUntil(() => TitleGame.IsInCamp, 6);
        Assert.Equal(uid, TitleGame.Uid);
    }

    /// <summary>Each call between title and camp in turn is cut, and then the line comes back.</summary>
    [Fact]
    public void Whatever_is_cut_the_button_in_sight_leads_into_the_camp()
    {
        _starts.Join();
        int calls;
        using (GameDriver driver = _starts.Start())
        {
            driver.StepUntil(() => TitleGame.IsInCamp, 6);
            calls = driver.Server.Calls.Count;
        }
        Assert.InRange(calls, 5, 40);
        for (int cut = 0; cut < calls; cut++)
        {
            using GameDriver driver = _starts.Start();
            driver.StepUntil(() => driver.Server.Calls.Count >= cut || TitleGame.IsInCamp, 10);
            driver.Server.IsCut = true;
            driver.StepUntil(() => TitleGame.IsInCamp || TitleGame.ButtonInSight(driver) is not null, 60);
            driver.Server.IsCut = false;
            if (TitleGame.ButtonInSight(driver) is { } button)
            {
                driver.Run(0.3f);
                driver.Click(button);
            }
            driver.StepUntil(() => TitleGame.IsInCamp, 10);
        }
    }
}
