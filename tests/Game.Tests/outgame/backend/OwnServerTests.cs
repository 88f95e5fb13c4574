using OutGame.Auth;
using OutGame.Boot;
using Xunit;

public sealed class OwnServerTests
{
    /// <summary>As after a start with `sudo`. Here a folder stands for the file, so nobody can open it.</summary>
    [Fact]
    public void Where_its_accounts_cant_be_opened_the_player_reads_which_file_it_is()
    {
        using var folder = new TestFolder();
        string file = folder.FullPath;
        var disk = new ForgetfulFiles();
        using (GameDriver driver = GameDriver.Start("dim", files: disk))
            driver.SignIn();
        using (GameDriver driver = GameDriver.Start("0.Title", files: disk, server: new OwnServer(file: file)))
        {
            driver.StepUntil(
                () => driver.Game.Scenes.Find<BootStatusPanel>() is { primaryButton.Object.IsActive: true },
                60
            );
            Assert.StartsWith($"{file} 파일을 열 수 없습니다.", driver.Find<BootStatusPanel>().messageText.Value);
        }
        using (GameDriver driver = GameDriver.Start("ground", server: new OwnServer(file: file)))
        {
            // This sign-in never succeeds, so the test doesn't wait for it.
            BackgroundSignIn.SignInAsync();
            driver.Find<PopupCanvasManager>().OpenExchangeShopPopup();
            ExchangePopupUI exchange = Popups.Get<ExchangePopupUI>();
            driver.StepUntil(() => exchange.faces.Shown == ListFace.Offline, 20);
            Assert.StartsWith($"{file} 파일을 열 수 없습니다.", exchange.faces.why.Value);
            // Nothing is traded yet.
            Assert.Equal((false, false), (exchange.scales.give.Object.IsOn, exchange.scales.get.Object.IsOn));
        }
    }
}
