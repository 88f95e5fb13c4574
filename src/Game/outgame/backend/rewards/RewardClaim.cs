using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Claims a reward: at once, if the game knows what the server will pay, and else when it has paid.</summary>
public static class RewardClaim
{
    /// <summary>After that time, whoever waits for a payment gets to know that it comes later.</summary>
    const float LongestSeconds = 30;

    /// <summary>
    /// Gives the player a reward with his tap, also without a line. He sees what he gets, and the server hears of it as
    /// soon as it can be reached.
    /// </summary>
    /// <param name="claims">Made by the method Of of their message. Usually one.</param>
    /// <param name="take">
    /// Shows the reward as taken. If it isn't paid after all, <see cref="ClaimMessage{T, TAnswer}.Reread"/> undoes
    /// that.
    /// </param>
    /// <param name="wasHad">
    /// Asks the server whether it has paid this before, to the same player on another device.
    /// </param>
    /// <param name="afterSeconds">How long after the tap the rewards appear.</param>
    /// <param name="failure">What the player reads if he doesn't get it.</param>
    /// <param name="paid">For several claims: tells what came of those that were taken, if not all were.</param>
    /// <returns>
    /// False if the player doesn't get it, and was told so: nobody is signed in, the same claim is under way, or the
    /// disk is full while the server doesn't pay either. True also for a tap that is ignored, since the list of an
    /// earlier reward is just opening: the new one would replace it.
    /// </returns>
    public static async Task<bool> AtOnce(
        IReadOnlyList<QueueItem> claims,
        IReadOnlyList<RewardPopup.RewardItemData> rewards,
        Action take,
        Func<Task<bool>> wasHad,
        float afterSeconds = 0,
        string failure = Refusals.Unclaimed,
        Func<IReadOnlyList<RewardPopup.RewardItemData>>? paid = null
    )
    {
        if (ClaimUiGate.IsBusy)
            return true;
        Task<bool[]> areTaken = Task.WhenAll(claims.Select(ClaimPendingOverlay.Claims.Take));
        // Refused before anything was shown.
        if (areTaken.IsCompleted && !IsEach(await areTaken))
            return Fail();
        take();
        ReceivedRewards popup = PopupCanvasManager.Instance.rewards;
        popup.Show(rewards, afterSeconds);
        Send().Watch("sending claims");
        if (IsEach(await areTaken))
            return true;
        popup.Withdraw(rewards, paid?.Invoke());
        return Fail();

        static bool IsEach(bool[] taken) => Array.TrueForAll(taken, static isTaken => isTaken);

        bool Fail()
        {
            Refusals.TellUnclaimed(sentence: failure);
            return false;
        }

        async Task Send()
        {
            // Asked before the claims are sent: their keys are the same on all devices, so the answer would look as if
            // they had been sent twice from here. If the queue was quicker, the server may mean this very payment.
            if (await wasHad() && claims.All(DurableOutboundQueue.IsStillQueued))
            {
                popup.Withdraw(rewards);
                Refusals.TellTakenElsewhere();
            }
            await DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid);
        }
    }

    /// <summary>
    /// Shows a reward with the tap, while the server is asked for it, and closes the list again if it doesn't pay. For
    /// what the player can only have now, such as the gift of an event: nothing is sent again later.
    /// </summary>
    /// <param name="isPaid">Says what the answer means.</param>
    public static async Task<T> Promised<T>(
        IReadOnlyList<RewardPopup.RewardItemData> rewards,
        Task<T> claim,
        Predicate<T> isPaid
    )
    {
        ReceivedRewards popup = PopupCanvasManager.Instance.rewards;
        popup.Show(rewards);
        T answer = await claim;
        if (!isPaid(answer))
            popup.Withdraw(rewards);
        return answer;
    }

    /// <summary>
    /// Claims a reward that the player sees once the server has paid it. If the answer is lost, the server is asked
    /// once more: it may have paid, and then the reward looks taken, so that the player couldn't ask again to see it.
    /// </summary>
    /// <param name="call">Called twice at most, and sends the same key both times.</param>
    public static async Task<ServerAnswer<T>> WhenPaid<T>(Func<Task<T>> call)
        where T : class
    {
        ServerAnswer<T> answer = await BackendClient.Ask(call());
        return answer.IsUnanswered ? await BackendClient.Ask(call()) : answer;
    }

    /// <summary>
    /// The same for a claim that mustn't get lost: without a line it waits in the queue, and its message tells of the
    /// payment whenever that comes. Claiming it again sends it sooner.
    /// </summary>
    public static async Task<ClaimFate> WhenPaid(QueueItem claim)
    {
        if (
            !DurableOutboundQueue.MakeDue(claim.uid, claim.type, claim.idempotencyKey)
            && !await ClaimPendingOverlay.Claims.Take(claim)
        )
            return ClaimFate.Lost;
        await Task.WhenAny(
            DurableOutboundQueue.FinishFlushAsync(claim.uid),
            Task.Delay(TimeSpan.FromSeconds(LongestSeconds), Game.Current.Clock)
        );
        return DurableOutboundQueue.HasPending(claim.uid, claim.type, claim.idempotencyKey) ? ClaimFate.Waiting
            : ClaimPendingOverlay.Claims.IsPaid(claim) ? ClaimFate.Paid
            : ClaimFate.Refused;
    }
}

/// <summary>What has become of a claim that waits for its payment.</summary>
public enum ClaimFate
{
    Paid,
    Refused,

    /// <summary>There is no answer yet. The claim stays in the queue.</summary>
    Waiting,

    /// <summary>Neither the disk nor the server has taken it, or nobody is signed in. It can be made again.</summary>
    Lost,
}
