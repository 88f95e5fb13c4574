using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Asks the player twice whether he wants to delete his account, and then tells the server.</summary>
public sealed class DeletionQuestions : Component
{
    const float SlowSeconds = 0.2f;

    public required Button factoryResetButton;

    protected override void Created() =>
        factoryResetButton.Clicked += () =>
        {
            factoryResetButton.isPressable = false;
            Ask("UI_Account_DeletionRequestConfirm_Info", "UI_Confirm_Name", () =>
            {
                if (IsActive)
                    Run(Co_AskAgain());
            });
        };

    protected override void Disabled() => End();

    void End() => factoryResetButton.isPressable = true;

    void Ask(string question, string yes, Action then)
    {
        AccountDeletionConfirmPopup popup = Popups.Get<AccountDeletionConfirmPopup>();
        popup.SetConfirmButtonLabel("", yes);
        popup.Open(titleTable: "", "UI_Setting_AccountDelete_Name", descTable: "", question, then, End);
    }

    /// <summary>
    /// The next question is in the same popup, and the player sees the first one go. He might take both for one.
    /// </summary>
    IEnumerator Co_AskAgain()
    {
        yield return null;
        yield return Wait.While(static () => UIManager.Instance.IsTransitioning);
        Ask("UI_Account_DeletionFinalConfirm_Info", "UI_Account_RequestDeletion_Name", () =>
            Delete().Watch("asking for the end of an account")
        );
    }

    async Task Delete()
    {
        using var wait = new SlowWait(SlowSeconds);
        bool isTaken = await AuthManager.Instance.RequestDeletionAsync();
        if (IsAlive)
            End();
        if (!isTaken)
            Refusals.Tell();
    }
}
