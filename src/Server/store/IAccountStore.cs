using System.Runtime.CompilerServices;

namespace Server;

/// <summary>
/// Where accounts are kept. Nothing else knows which database that is, nor whether other hosts use it too.
/// </summary>
interface IAccountStore : IDisposable
{
    /// <summary>Where the server keeps what is its own. No player has an empty id.</summary>
    const string ServerItself = "";

    /// <summary>
    /// Does the work while nobody else, on whatever host, does any for one of these accounts. In which order they are
    /// named makes no difference to others; their entries come in the same. When the task ends, all that was put is
    /// safe on the disk. If it fails, nothing of it is kept.
    /// </summary>
    /// <param name="expected">
    /// What the work will probably look for. A database that is far away gives all of it at once.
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
        account == other
            ? throw new ArgumentException($"{account} is no other account than itself.")
            : Change([account, other], entries => work(entries[0], entries[1]), expected);

    /// <summary>
    /// The next accounts that have a text of that name, with it. Whoever wants to change one looks again inside
    /// <see cref="Change{T}(string, Func{IEntries, T})"/>.
    /// </summary>
    /// <param name="after">The last one of those before; empty for the first.</param>
    Task<IReadOnlyList<(string Account, string Text)>> List(string name, string after, int count);

    /// <summary>All accounts that have a text of that name, one after the other.</summary>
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

    /// <summary>Looks through the next texts and deletes those whose time is over.</summary>
    /// <param name="after">The last one of those before; both empty for the first.</param>
    /// <returns>The last one that was looked at; null at the end.</returns>
    Task<(string Account, string Name)?> Clean((string Account, string Name) after, int count, long nowMs);
}
