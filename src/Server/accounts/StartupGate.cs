namespace Server;

/// <summary>
/// The notice that every game reads at its start, before it has an account: maintenance, versions and switched-off
/// content. The operators can replace the document from the content, and all hosts use the new one from then on.
/// </summary>
sealed class StartupGate(IAccountStore store, WireJson json, Content content)
{
    public const string Path = "/" + StartupGateDto.FileName + ".json";
    const string Name = "startupGate";

    public async Task<string> Read() =>
        await store.Change(IAccountStore.ServerItself, static entries => entries.Find(Name))
        ?? json.Write(content.Get<StartupGateDto>(StartupGateDto.FileName));

    /// <summary>
    /// Replaces the document. If it says nothing about switched-off content, that part of the old one is kept, so that
    /// new games hear of it too.
    /// </summary>
    /// <exception cref="WireJsonException">The document has a form that games can't read.</exception>
    public Task Replace(string document)
    {
        var next = new StartupGateDto();
        json.ReadInto(document, next);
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
