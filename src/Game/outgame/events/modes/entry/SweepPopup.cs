/// <summary>Asks before a ticket is spent, and shows what it has brought.</summary>
public sealed class SweepPopup : ConfirmPopupUI
{
    public static int Tickets => ItemManager.InstanceOrNone?.GetItemCount(ItemIDType.AccelerationTicket) ?? 0;

    public static void Ask(Action take)
    {
        SweepPopup popup = Popups.Get<SweepPopup>();
        popup.SetDescription("OxStringTable", "modes.sweep_about", Tickets);
        popup.Open(take, null);
    }

    /// <summary>Each thing once, however many times it was given.</summary>
    public static void ShowGranted(IEnumerable<RoutedRewardEntryDto>? rewards) =>
        PopupCanvasManager.InstanceOrNone?.OpenRewardPopup([.. (rewards ?? []).Where(static reward => reward.count > 0).GroupBy(static reward => AccountItems.ItemOf(reward.itemId)).Where(static same => same.Key is not null)
            .Select(static same => new RewardPopup.RewardItemData(same.Key!.Value, same.Sum(static reward => reward.count)))]); // Those without one are gone.
}
