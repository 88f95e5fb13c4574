using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>Lets the player have his rewards by the time zone of his device, if the server allows the change.</summary>
public sealed class RewardTimeZoneQuestions : Component
{
    const string Nothing = "—";

    /// <summary>No screen shows it yet: all rewards follow the game's own days.</summary>
    public required Button rewardTimeZoneButton;

    protected override void Created() =>
        rewardTimeZoneButton.Clicked += () =>
        {
            rewardTimeZoneButton.isPressable = false;
            Do(AskWhetherToMove).Watch("asking for the time zone of rewards");
        };

    protected override void Disabled() => End();

    void End() => rewardTimeZoneButton.isPressable = true;

    /// <summary>
    /// Unlocks the button after the work, unless that has opened a question: its answer does so then.
    /// </summary>
    /// <param name="work">Returns true when a question is open.</param>
    async Task Do(Func<Task<bool>> work)
    {
        if (!await work() && IsAlive)
            End();
    }

    async Task<bool> AskWhetherToMove()
    {
        if (!DeviceTimeZoneResolver.TryGetTimeZoneId(out string? device))
        {
            SystemMessages.Refuse("UI_Setting_RewardTimeZone_DeviceUnavailable_Info");
            return false;
        }
        ServerAnswer<RewardTimeZoneStatusResponse> answer = await BackendClient.Ask(
            BackendClients.Account.GetRewardTimeZoneStatusAsync(CancellationToken.None),
            showLoading: true
        );
        // The player has closed the settings meanwhile.
        if (!IsActive)
            return false;
        if (answer.Granted is not { } told)
        {
            Refusals.Tell(answer.Refused);
            return false;
        }
        if (told.canRequestChange && told.current == device)
        {
            SystemMessages.Refuse("UI_Setting_RewardTimeZone_AlreadyCurrent_Info");
            return false;
        }
        Ask(told, device);
        return told.canRequestChange;
    }

    /// <summary>Shows the two time zones. If no change is allowed, the popup only says until when.</summary>
    void Ask(RewardTimeZoneStatusResponse told, string device)
    {
        AccountDeletionConfirmPopup popup = Popups.Get<AccountDeletionConfirmPopup>();
        popup.SetConfirmButtonLabel("", "UI_Confirm_Name");
        popup.SetTitle("", "UI_Setting_RewardTimeZone_Name");
        popup.SetDescription(
            "",
            told.canRequestChange
                ? "UI_Setting_RewardTimeZone_StatusChange_Info"
                : "UI_Setting_RewardTimeZone_StatusLocked_Info",
            told.current is "" ? Nothing : told.current,
            told.pending is "" ? Nothing : told.pending,
            Write(told.effectiveAt),
            Write(told.cooldownUntil),
            device
        );
        popup.Open(
            told.canRequestChange ? () => Do(() => Move(device)).Watch("moving to another time zone") : null,
            End
        );
    }

    static async Task<bool> Move(string device)
    {
        ServerAnswer<RewardTimeZoneStatusResponse> answer = await BackendClient.Ask(
            BackendClients.Account.RequestRewardTimeZoneChangeAsync(
                new() { candidateTimeZone = device },
                CancellationToken.None
            ),
            showLoading: true
        );
        if (answer.Granted is null)
            Refusals.Tell(answer.Refused);
        else
        {
            FCMManager.Instance.CleanupTrackedRewardTimeZoneTopicAfterChangeRequest();
            PopupCanvasManager.Instance.ShowSystemMessage("UI_Setting_RewardTimeZone_RequestQueued_Info");
        }
        return false;
    }

    static string Write(long timeMs) =>
        timeMs <= 0
            ? Nothing
            : TimeZoneInfo
                .ConvertTime(DateTimeOffset.FromUnixTimeMilliseconds(timeMs), Game.Current.Clock.LocalTimeZone)
                .ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);
}
