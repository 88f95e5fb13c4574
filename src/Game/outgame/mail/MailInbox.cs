using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static MailService;

/// <summary>The letters as the server told them last.</summary>
sealed class MailInbox
{
    static readonly TimeSpan _freshFor = TimeSpan.FromSeconds(60);

    readonly ReadCache<List<MailItem>> _letters = new(_freshFor);
    readonly RewardSyncCoalescer _newReads;

    /// <summary>The letters that are shown when the server is away. Null once one has come or gone since.</summary>
    List<MailItem>? _known;
    Exception? _problem;

    public MailInbox() => _newReads = new(ReadAnew, static () => AccountScopedCacheCoordinator.CurrentGeneration);

    /// <summary>
    /// Reads the letters. Callers who ask at the same time share one answer, and it serves for a minute.
    /// </summary>
    /// <param name="isNew">
    /// The answer must be newer than this question. However many ask so, one is read and one waits.
    /// </param>
    /// <returns>The last known list when the server is away.</returns>
    /// <exception cref="BackendCallException">The server is away, and no list is known.</exception>
    public async Task<List<MailItem>> Read(bool isNew)
    {
        try
        {
            if (isNew)
            {
                await _newReads.RequestAsync(silent: true);
                if (_problem is { } problem)
                    throw problem;
            }
            return await Ask(isNew: false);
        }
        catch (Exception problem) when (IsOfLine(problem) && _known is not null)
        {
            Log.Info($"[MailService] the letters are those of before: {problem.Message}");
            return _known;
        }
    }

    public void Forget()
    {
        _letters.Invalidate();
        _known = null;
    }

    static bool IsOfLine(Exception problem) => problem is BackendCallException or BackendApiException;

    async Task ReadAnew(bool isSilent, int account)
    {
        _problem = null;
        try
        {
            await Ask(isNew: true);
        }
        catch (Exception problem) when (IsOfLine(problem))
        {
            _problem = problem;
        }
    }

    async Task<List<MailItem>> Ask(bool isNew)
    {
        _known = await _letters.GetAsync(Fetch, isNew, CancellationToken.None);
        return _known;
    }

    static async Task<List<MailItem>> Fetch()
    {
        MailListResponse answer = await FirebaseMailBackendClient.Instance.ListMailboxAsync(CancellationToken.None);
        if (!answer.ok)
            throw new BackendCallException("mailListMailbox", 200, "The mailbox was not told.");
        return DeduplicateMailbox(answer.entries.Select(ConvertFirebaseMailEntry).OfType<MailItem>());
    }
}
