using System.Runtime.ExceptionServices;

namespace OutGame.Backend;

/// <summary>
/// What came of asking the server, one of three: it has granted it (<see cref="Granted"/>), it has refused it
/// (<see cref="Refused"/>), or nobody knows (<see cref="IsUnanswered"/>), and it may have been done all the same.
/// </summary>
public sealed class ServerAnswer<T>
    where T : class?
{
    internal ServerAnswer(T said)
    {
        Said = said;
        // Some functions have nothing to say when they refuse.
        Refused = said is null ? "" : Refusals.In(said);
    }

    internal ServerAnswer(Exception problem)
    {
        Problem = problem;
        Refused = (problem as BackendApiException)?.Code;
    }

    public T? Granted => Refused is null ? Said : null;

    /// <summary>
    /// Why not, such as "ERR_SOLD_OUT"; empty when it gives no reason. Null when it has granted, or not answered.
    /// </summary>
    public string? Refused { get; }

    public bool IsUnanswered => Said is null && Refused is null;

    /// <summary>Nothing has come back at all.</summary>
    public bool IsOffline => Problem is BackendCallException { IsAnswered: false };

    /// <summary>All that it says, also when it refuses: some tell how things stand.</summary>
    public T? Said { get; }

    /// <summary>What a client has thrown; null for a refusal that came as an answer.</summary>
    public Exception? Problem { get; }

    /// <summary>Asked again, it would refuse again.</summary>
    public bool IsForGood => Problem is BackendApiException { IsForGood: true };

    /// <summary>The key of what the player is told when it wasn't granted.</summary>
    public string Sentence => Refused is { } reason ? Refusals.Find(reason) ?? Refusals.Other : Refusals.Unanswered;

    /// <summary>For members that hand over the record itself, and fail without one.</summary>
    public T OrFail()
    {
        if (Problem is not null)
            ExceptionDispatchInfo.Throw(Problem);
        return Said!; // One of the two is there, or the client itself has said null.
    }

    /// <summary>For the log.</summary>
    public override string ToString() =>
        Problem switch
        {
            BackendApiException refusal => $"{refusal.EndpointName} was refused: {refusal.Code} {refusal.HttpStatus}",
            BackendCallException lost => $"{lost.EndpointName} has no answer: {lost.Message}",
            { } other => $"{typeof(T).Name} has no answer: {other.Message}",
            null => Refused is null ? $"{typeof(T).Name} was granted" : $"{typeof(T).Name} was refused: {Refused}",
        };
}
