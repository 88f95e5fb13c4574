/*
 * Plays one game to its end and starts another on the same device, to see which account and save
 * the second one finds. Join gives the device an account, Play presses a button of the account
 * page and closes the game, and the test then starts the next game and compares the uid. Device
 * and passage are shared by the games of a test, while each driver lives for one game.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>What ends one game and begins another, on a device that keeps its files.</summary>
public sealed class AccountPageTests : IDisposable
{
    readonly TitleGame _device = new();
    /// <summary>
    /// Handed to each game that is started, so that what one leaves about the change of account
    /// reaches the next.
    /// </summary>
    readonly AccountPassage _passage = new();

    public void Dispose() => _device.Dispose();

    [Fact]
    public void Two_presses_delete_the_account_here_and_on_the_server()
    {
        string uid = _device.Join();
        // Play returns the calls of its server, and the deletion must be among them with the
        // answer 200. A new uid alone would not prove that.
        Assert.Contains(new ServerCall("authDeleteCurrentUser", 200), Play("cheat.account.reset", uid));
        using GameDriver next = _device.Start(accounts: _passage);
        next.Run(2);
        Assert.NotEqual(uid, TitleGame.Uid);
        // The save on the device must not name the deleted account as its owner either.
        Assert.NotEqual(uid, next.Find<SaveLoadDataManager>().LocalOwnerUid);
    }

    [Fact]
    public void Two_presses_bring_the_same_player_back_with_the_save_of_the_server()
    {
        string uid = _device.Join();
        Play("cheat.account.swap", uid);
        using GameDriver next = _device.Start(accounts: _passage);
        next.StepUntil(() => Whereabouts.IsInCamp, 30);
        Assert.Equal((uid, false), (TitleGame.Uid, AccountRestartCoordinator.IsAccountTransitionActive()));
        // Play had the server add 1000 to the gems, so 1300 shows that its save was fetched. It
        // may come after the camp, hence the wait.
        next.StepUntil(() => next.Find<SaveLoadDataManager>().Server.starGem == 1300, 10);
    }

    [Fact]
    public void Without_a_line_the_account_stays_and_the_panel_says_so()
    {
        string uid = _device.Join();
        using GameDriver driver = _device.Start(accounts: _passage);
        driver.StepUntil(() => Whereabouts.IsInCamp && AuthManager.Instance is { IsServerSessionReady: true }, 30);
        driver.Game.Application.IsDeveloper = true;
        // Cut only after the session is ready, so that the reset itself is what fails.
        driver.Server.IsCut = true;
        PressTwice(driver, "cheat.account.reset");
        // Long enough for the request to be given up. The page is then chosen again and its status
        // read.
        driver.Run(60);
        CheatManager.Instance.SetActiveCategory(CheatCategory.Account);
        Assert.Equal(Game.Of<Texts>().Get("account.reset_failed"), driver.StatusOfPanel());
        Assert.Equal(uid, TitleGame.Uid);
    }

    /// <summary>The developer presses that button twice, and the game ends.</summary>
    /// <returns>What the server was asked.</returns>
    IReadOnlyList<ServerCall> Play(string button, string uid)
    {
        using GameDriver driver = _device.Start(accounts: _passage);
        driver.StepUntil(() => Whereabouts.IsInCamp && AuthManager.Instance is { IsServerSessionReady: true }, 30);
        // Changes the wallet on the server before the button is pressed, which gives the later
        // game something to recognise.
        driver.Ask(async ct =>
        {
            await _device.Server.MarkDeveloper(uid);
            return await BackendClients.Wallet.MutateCurrencyAsync(
                new()
                {
                    currency = "StarGem",
                    delta = 1000,
                    reason = "cheat",
                    idempotencyKey = "a",
                },
                ct
            );
        });
        driver.Game.Application.IsDeveloper = true;
        PressTwice(driver, button);
        // The second press must ask for a restart from the boot scene. The driver does not restart
        // by itself, so the tests start the next game.
        driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 30);
        // A game that closes writes its save first.
        Task saved = driver.Game.Application.Quit();
        // The driver is disposed on return, so the save has to be written before that.
        driver.StepUntil(() => saved.IsCompleted, 10);
        return driver.Server.Calls;
    }

    static void PressTwice(GameDriver driver, string button)
    {
        CheatManager.Instance.SetActiveCategory(CheatCategory.Account);
        driver.Click(driver.FindInPanel("cheat.account.open"));
        driver.Click(driver.FindInPanel(button));
        // After the first press nothing may have happened yet. The second goes to a button with
        // another text, which appears only then.
        Assert.Null(driver.Game.Application.RestartScene);
        driver.Click(driver.FindInPanel(button + ".again"));
    }
}
