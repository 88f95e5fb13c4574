using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>Opens the mailbox, after the account has earned two letters.</summary>
public sealed class PlaygroundMail : Component
{
    const string Attempt = "playground-mail";
    const int Cleared = 9;

    public required Button mail;

    protected override void Created() => mail.Clicked += static () => PopupCanvasManager.Instance.OpenPostPopup();

    protected override void Started() => Run(Co_Prepare());

    IEnumerator Co_Prepare()
    {
        yield return TryoutAccount.Co_Prepare();
        yield return UserCurrencyManager.Instance.InitializeCurrency();
        yield return Earn();
        mail.Press();
    }

    /// <summary>
    /// One letter rewards the lessons, and one refunds a special mode that was paid for and never began.
    /// </summary>
    async Task Earn()
    {
        await MailService.SendTutorialClearRewardMailAsync();
        // The mode has to be open, and only developers can open it: others do without this letter.
        var opened = await BackendClient.Ask(
            BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(Cleared, Lifetime)
        );
        if (opened.Granted is null)
            return;
        await BackendClient.Ask(
            BackendClients.Save.BeginPaidEventEntryAsync(
                new()
                {
                    attemptId = Attempt,
                    mode = nameof(GameModeType.GoldenGhoul),
                    level = 1,
                    rewardMultiplier = 1,
                    expectedEntryCostType = "goldenKey",
                    expectedEntryCostAmount = 1,
                },
                Lifetime
            )
        );
        await MailService.SendEventModeKeyRefundMailAsync(GameModeType.GoldenGhoul, "goldenKey", 1, 1, Attempt);
    }
}
