using System.Runtime.ExceptionServices;

namespace OutGame.Backend;

/// <summary>
/// What came of a request. The server has granted it (<see cref="Granted"/>) or refused it (<see cref="Refused"/>), or
/// there is no answer (<see cref="IsUnanswered"/>), and the request may have been granted all the same.
/// </summary>
public sealed class ServerAnswer<T>
    where T : class?
{
    internal ServerAnswer(T said, ReadTicket asked)
    {
        Asked = asked;
        Said = said;
        // Some functions have nothing to say when they refuse.
        Refused = said is null ? "" : Refusals.In(said);
    }

    internal ServerAnswer(Exception problem, ReadTicket asked)
    {
        Asked = asked;
        Problem = problem;
        Refused = (problem as BackendApiException)?.Code;
    }

    public T? Granted => Refused is null ? Said : null;

    /// <summary>
    /// The reason of a refusal, such as "ERR_SOLD_OUT"; empty when the server gives none. Null when it has granted the
    /// request, or not answered. <see cref="Refusals"/> tell it to the player.
    /// </summary>
    public string? Refused { get; }

    public bool IsUnanswered => Said is null && Refused is null;

    /// <summary>Nothing has come back at all.</summary>
    public bool IsOffline => Problem is BackendCallException { IsAnswered: false };

    /// <summary>The whole answer, even if it is a refusal: some refusals tell the current state.</summary>
    public T? Said { get; }

    /// <summary>What a client has thrown; null for a refusal that came as an answer.</summary>
    public Exception? Problem { get; }

    /// <summary>
    /// When the server was asked. Whoever takes over a count from the answer hands this on, so that the answer replaces
    /// nothing newer. Only an answer that a <see cref="ReadCache{TResp}"/> had kept is older: whoever changes such a
    /// count expires it there.
    /// </summary>
    public ReadTicket Asked { get; }

    /// <summary>The server would refuse the same request again.</summary>
    public bool IsForGood => Problem is BackendApiException { IsForGood: true };

    /// <summary>The answer itself. Throws what the client has thrown, if there is none.</summary>
    public T OrFail()
    {
        if (Problem is not null)
            ExceptionDispatchInfo.Throw(Problem);
        return Said!; // One of the two is there, or the client itself has said null.
    }

    /// <summary>A line for the log.</summary>
    public override string ToString() =>
        Problem switch
        {
            BackendApiException refusal => $"{refusal.EndpointName} was refused: {refusal.Code} {refusal.HttpStatus}",
            BackendCallException lost => $"{lost.EndpointName} has no answer: {lost.Message}",
            { } other => $"{typeof(T).Name} has no answer: {other.Message}",
            null => Refused is null ? $"{typeof(T).Name} was granted" : $"{typeof(T).Name} was refused: {Refused}",
        };
}
