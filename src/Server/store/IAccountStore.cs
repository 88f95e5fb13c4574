using System.Runtime.CompilerServices;

namespace Server;

/// <summary>
/// The database with all accounts. The rest of the server doesn't know which one it is, nor whether other hosts share
/// it.
/// </summary>
interface IAccountStore : IDisposable
{
    /// <summary>The account id under which the server stores its own data. No player has an empty id.</summary>
    const string ServerItself = "";

    /// <summary>
    /// Does some work on these accounts while nobody else can use them, on any host. Their entries are passed in the
    /// same order as the accounts. When the task completes, all changes are safely on disk. If it fails, none of them
    /// are kept.
    /// </summary>
    /// <param name="expected">
    /// The names of entries that the work will probably read. A remote database sends all of them at once.
    /// </param>
    Task<T> Change<T>(
        IReadOnlyList<string> accounts,
        Func<IReadOnlyList<IEntries>, T> work,
        IReadOnlyList<string> expected
    );

    Task<T> Change<T>(string account, Func<IEntries, T> work, params IReadOnlyList<string> expected) =>
        Change([account], entries => work(entries[0]), expected);

    Task<T> Change<T>(
        string account,
        string other,
        Func<IEntries, IEntries, T> work,
        params IReadOnlyList<string> expected
    ) =>
        // The change would wait for itself.
        account == other
            ? throw new ArgumentException($"{account} is no other account than itself.")
            : Change([account, other], entries => work(entries[0], entries[1]), expected);

    /// <summary>
    /// Lists the next accounts that have a text with this name. The text may be outdated by the time it is read, so to
    /// change such an account, read it again inside
    /// <see cref="Change{T}(string, Func{IEntries, T}, IReadOnlyList{string})"/>.
    /// </summary>
    /// <param name="after">The last account of the previous call; empty for the first call.</param>
    Task<IReadOnlyList<(string Account, string Text)>> List(string name, string after, int count);

    /// <summary>Lists all accounts that have a text with this name.</summary>
    async IAsyncEnumerable<(string Account, string Text)> ListAll(
        string name,
        [EnumeratorCancellation] CancellationToken ct
    )
    {
        const int Together = 500;
        for (string last = ""; ; )
        {
            IReadOnlyList<(string Account, string Text)> some = await List(name, last, Together);
            foreach ((string Account, string Text) one in some)
            {
                ct.ThrowIfCancellationRequested();
                yield return one;
            }
            if (some.Count < Together)
                yield break;
            last = some[^1].Account;
        }
    }

    /// <summary>Checks the next texts, and deletes those that have expired.</summary>
    /// <param name="after">The last text of the previous call; both parts are empty for the first call.</param>
    /// <returns>The last text that was checked; null if there are no more.</returns>
    Task<(string Account, string Name)?> Clean((string Account, string Name) after, int count, long nowMs);
}
