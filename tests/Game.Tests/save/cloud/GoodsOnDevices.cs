using Engine;

/// <summary>What a player does on two devices who buys something for his next run.</summary>
public abstract class GoodsOnDevices : TwoDevices
{
    /// <summary>Whether the board is open on which he lays a blessing.</summary>
    protected static bool IsLaying => PopupCanvasManager.Instance.blessBingoPopupController.view.IsOpen;

    /// <summary>Both devices know the game, and the line at home is dead.</summary>
    protected void BeginWithoutLine()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        GoTo(Laptop);
        GoTo(Home);
        Driver.Server.IsCut = true;
    }

    /// <summary>Sends a copy, and cuts the line before the server can say that it has come.</summary>
    protected void LoseAnswerToCopy()
    {
        Driver.Server.Troubled = ["savePutCopy"];
        Driver.Server.Behave(LineState.Lost);
        Save.Copies.Want();
        Driver.StepUntil(() => Driver.Server.LostAnswers == 0, 40);
        Driver.Server.IsCut = true;
        // He is still there when the game gives up waiting.
        Driver.Run(30);
    }

    protected void Lay(int slot, ItemIDType blessing)
    {
        var record = (Bless)DataManager.Instance.ItemDB.GetItemByID((int)blessing);
        Driver.Lay(slot, new BlessInstance(record, 1));
        Save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    /// <summary>Afterwards he is in Hazel's shop, with no karma for her.</summary>
    protected void EndRun()
    {
        GiveUp();
        Run.Waking.Come(hasFallen: true);
        Driver.Run(8);
    }

    protected void FallIntoShop(int karma)
    {
        Save.Runtime.karmaLevelPoints = karma;
        Run.GiveUpFromSettingsToKarmaShop();
        Button goOn = TransitionCanvasManager.Instance.resultPanel.defeatConfirmButton;
        Driver.StepUntil(() => goOn.IsInReach, 20);
        Driver.Click(goOn);
        Driver.WaitForPlay();
    }
}
