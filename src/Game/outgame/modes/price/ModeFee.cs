/// <summary>What was paid for an entry.</summary>
/// <param name="Key">The kind of key that comes back when the run is lost, also when the entry was free.</param>
/// <param name="AttemptId">The entry's id in the server's books; null when the server hasn't charged it.</param>
sealed record ModeFee(string Key = "", int Keys = 0, string? AttemptId = null)
{
    /// <summary>Called when the run couldn't begin.</summary>
    public Func<Task> GiveBack { get; init; } = static () => Task.CompletedTask;
}
