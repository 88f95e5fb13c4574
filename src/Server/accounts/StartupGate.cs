namespace Server;

/// <summary>
/// What every game may read at its start, without any account. Those who run the server can put another document in its
/// place, which all hosts tell from then on.
/// </summary>
sealed class StartupGate(IAccountStore store, WireJson json, Content content)
{
    public const string Path = "/" + StartupGateDto.FileName + ".json";
    const string Name = "startupGate";

    public async Task<string> Read() =>
        await store.Change(IAccountStore.ServerItself, static entries => entries.Find(Name))
        ?? json.Write(content.Get<StartupGateDto>(StartupGateDto.FileName));

    /// <summary>
    /// Puts another document in place. What was switched off stays so until a document says otherwise: games that start
    /// for the first time must hear of it too.
    /// </summary>
    /// <exception cref="WireJsonException">Games couldn't read it.</exception>
    public Task Replace(string document)
    {
        StartupGateDto next = json.Read<StartupGateDto>(document) ?? new();
        return store.Change(IAccountStore.ServerItself, entries =>
        {
            StartupGateDto? before = entries.Find(Name) is { } known ? json.Read<StartupGateDto>(known) : null;
            next.runContentPolicy ??= before?.runContentPolicy
                ?? content.Get<StartupGateDto>(StartupGateDto.FileName).runContentPolicy;
            entries.Put(Name, json.Write(next));
            return true;
        });
    }
}
