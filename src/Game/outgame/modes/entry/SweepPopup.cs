using Engine;
using OutGame.Backend;

/// <summary>Asks before a ticket is spent on a sweep, and shows what it brought.</summary>
public sealed class SweepPopup : ConfirmPopupUI
{
    const string Taking = "taking a reward without a run";

    public static int Tickets => Ticket.Owned;

    /// <summary>The price in tickets, as a button shows it: in red for a player who has none.</summary>
    public static string Due => Ticket.IsPayable ? $"{Ticket.Amount}" : $"<style=too-few>{Ticket.Amount}</style>";

    static Price Ticket => new(ItemIDType.AccelerationTicket, 1);

    /// <summary>
    /// Asks the player. If something is missing, he reads that in place of the question, or after he has agreed: he may
    /// take a while to answer.
    /// </summary>
    /// <param name="wish">
    /// Names the payment. If its answer was lost, his last ticket may have paid for it. So he is asked nothing, and the
    /// next answer says what he got.
    /// </param>
    /// <param name="problem">The key of the text that says what is missing but the ticket; null for nothing.</param>
    /// <param name="exchange">A line of icons and numbers: the reward, and the price besides the ticket.</param>
    public static void Ask(string wish, Func<string?> problem, Func<Task> take, string exchange = "")
    {
        if (Game.Own<Payments>().IsUnheard(wish))
            take().Watch(Taking);
        else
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
            popup.Open(() => IfPossible(take).Watch(Taking), onCancel: null);
            return Task.CompletedTask;
        }
    }

    public static void ShowGranted(List<RoutedRewardEntryDto>? rewards) =>
        PopupCanvasManager.Instance.OpenRewardPopup(GrantedThings.Of(RewardSettlement.From(rewards)));
}
