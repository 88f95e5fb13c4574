using Engine;

/// <summary>Asks before a ticket is spent on a sweep, and shows what it brought.</summary>
public sealed class SweepPopup : ConfirmPopupUI
{
    public static int Tickets => ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket);

    /// <param name="exchange">A line of icons and numbers: the reward, and the price besides the ticket.</param>
    public static void Ask(Action take, string exchange = "")
    {
        SweepPopup popup = Popups.Get<SweepPopup>();
        popup.SetDescription(() =>
            Game.Of<Texts>().Format("modes.sweep_about", Tickets) + (exchange.Length > 0 ? "\n" + exchange : "")
        );
        popup.Open(take, onCancel: null);
    }

    public static void ShowGranted(IEnumerable<RoutedRewardEntryDto>? rewards) =>
        PopupCanvasManager.Instance.OpenRewardPopup([.. GrantedThings.Of(rewards)]);
}
