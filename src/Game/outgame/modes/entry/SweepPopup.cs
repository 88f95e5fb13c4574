using Engine;
using OutGame.Backend;

/// <summary>Asks before a ticket is spent on a sweep, and shows what it brought.</summary>
public sealed class SweepPopup : ConfirmPopupUI
{
    public static int Tickets => Ticket.Owned;
    static Price Ticket => new(ItemIDType.AccelerationTicket, 1);

    /// <summary>
    /// Asks the player. If something is missing, he reads that in place of the question, or after he has agreed: he may
    /// take a while to answer.
    /// </summary>
    /// <param name="problem">The key of the text that says what is missing but the ticket; null for nothing.</param>
    /// <param name="exchange">A line of icons and numbers: the reward, and the price besides the ticket.</param>
    public static void Ask(Func<string?> problem, Func<Task> take, string exchange = "")
    {
        IfPossible(Open).Watch("asking before a sweep");

        async Task IfPossible(Func<Task> then)
        {
            await Ticket.Settle();
            if ((Ticket.Shortage ?? problem()) is { } why)
                SystemMessages.Refuse(why);
            else
                await then();
        }

        Task Open()
        {
            SweepPopup popup = Popups.Get<SweepPopup>();
            popup.SetDescription(() =>
                Game.Of<Texts>().Format("modes.sweep_about", Tickets) + (exchange.Length > 0 ? "\n" + exchange : "")
            );
            popup.Open(() => IfPossible(take).Watch("taking a reward without a run"), onCancel: null);
            return Task.CompletedTask;
        }
    }

    public static void ShowGranted(List<RoutedRewardEntryDto>? rewards) =>
        PopupCanvasManager.Instance.OpenRewardPopup(GrantedThings.Of(RewardSettlement.From(rewards)));
}
