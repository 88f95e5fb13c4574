/// <summary>
/// The store that this game came from, where it lets players rate it without leaving the game. No desktop has one so
/// far.
/// </summary>
public interface IStoreReview
{
    /// <summary>Answers with what <see cref="LaunchReviewFlow"/> needs.</summary>
    Task<object> RequestReviewFlow();

    /// <summary>Ends when the player is back.</summary>
    Task LaunchReviewFlow(object review);
}
