using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Lets the game forget what it remembers of an account, once another one plays. <see cref="IForgetsAccount"/> says who
/// is told.
/// </summary>
public static class AccountScopedCacheCoordinator
{
    /// <summary>Grows with each change of the account, so that late answers can be told apart.</summary>
    public static int CurrentGeneration => Game.Own<Boundary>().Generation;

    /// <summary>Grows whenever all that the server has said may be out of date.</summary>
    public static int AnswerGeneration => Game.Own<Boundary>().Answers;

    /// <summary>
    /// True once the player has changed to another account. It plays in the next game, and this one only ends.
    /// </summary>
    public static bool IsOver => Game.Own<Boundary>().IsOver;

    /// <summary>
    /// For others who build on the game. What they have is emptied first. The next game doesn't know it any more.
    /// </summary>
    public static void Register(string? serviceName, Action? clearer)
    {
        if (clearer is not null)
            Game.Own<Boundary>().Registered.Add((serviceName ?? "<unnamed>", clearer));
    }

    /// <summary>
    /// Notes which account plays from now on, and empties the caches if another one has played before.
    /// </summary>
    public static void Enter(string uid)
    {
        Boundary boundary = Game.Own<Boundary>();
        if (boundary.Owner is { } before && before != uid)
            ClearAll();
        boundary.Owner = uid;
    }

    /// <summary>
    /// Cancels a caller whose account doesn't play any more, since the answer isn't meant for the new one.
    /// </summary>
    /// <param name="generation">The <see cref="CurrentGeneration"/> at the time of the question.</param>
    /// <exception cref="OperationCanceledException">Another account plays by now.</exception>
    public static void ThrowIfLeft(int generation)
    {
        if (generation != CurrentGeneration)
            throw new OperationCanceledException("Another account plays by now.");
    }

    /// <summary>
    /// Called when the player has changed to another account. This game goes on for a moment, but sends nothing to the
    /// server any more, since that would count for the new account.
    /// </summary>
    public static void End()
    {
        ClearAll();
        Game.Own<Boundary>().IsOver = true;
    }

    /// <summary>
    /// Forgets everything, because another account plays from now on. Most changes also begin the game anew, but until
    /// then it still shows things and hears answers. After a sign-in at the title, the same game goes on.
    /// </summary>
    public static void ClearAll()
    {
        Boundary boundary = Game.Own<Boundary>();
        // Comes first, since an answer that comes meanwhile is meant for the last account.
        boundary.Generation++;
        boundary.Answers++;
        foreach ((string name, Action clear) in boundary.Registered.ToArray())
            Try(name, clear);
        foreach (IForgetsAccount one in Game.All<IForgetsAccount>())
            Try(one.GetType().Name, one.ForgetAccount);
    }

    /// <summary>
    /// Forgets what the server has said, because the same player has played on another device. It is asked again.
    /// </summary>
    public static void ForgetAnswers()
    {
        Game.Own<Boundary>().Answers++;
        foreach (IForgetsAnswers one in Game.All<IForgetsAnswers>())
            Try(one.GetType().Name, one.ForgetAnswers);
    }

    /// <summary>
    /// Tries to tell the server of rewards that the player has taken, and returns how many of them still wait. As long
    /// as there are any, the player must not leave the account.
    /// </summary>
    public static async Task<int> TryPrepareAccountBoundaryAsync(string? uid, int timeoutMs)
    {
        if (DurableOutboundQueue.CountPendingClaimItemsForUid(uid) == 0)
            return 0;
        int left = await DurableOutboundQueue.TryDrainClaimItemsForAccountBoundaryAsync(uid, timeoutMs);
        Log.Info($"[account] {left} rewards of {DurableOutboundQueue.UidSuffix(uid)} still wait for the server");
        return left;
    }

    /// <summary>Drops the calls of an account that is left for good and that still wait for the server.</summary>
    public static void ClearDurableQueueForUid(string? previousUid)
    {
        if (string.IsNullOrEmpty(previousUid))
            return;
        try
        {
            DurableOutboundQueue.ClearForUid(previousUid);
        }
        catch (Exception problem)
        {
            Log.Error("[account] the waiting calls of the previous account could not be dropped", problem);
        }
    }

    /// <summary>One that fails keeps no other from forgetting.</summary>
    static void Try(string name, Action forget)
    {
        try
        {
            forget();
        }
        catch (Exception problem)
        {
            Log.Warning(
                $"[account] {name} may still remember what is over: {problem.GetType().Name}: {problem.Message}"
            );
        }
    }

    sealed class Boundary
    {
        public int Generation { get; set; }
        public int Answers { get; set; }
        public bool IsOver { get; set; }

        /// <summary>Null until somebody has signed in.</summary>
        public string? Owner { get; set; }

        public List<(string Name, Action Clear)> Registered { get; } = [];
    }
}
