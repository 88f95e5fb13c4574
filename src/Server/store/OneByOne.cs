using System.Collections.Concurrent;

namespace Server;

/// <summary>
/// Holds back changes to an account until earlier ones are done. If they waited in the database instead, they would
/// occupy all its connections.
/// </summary>
sealed class OneByOne : IDisposable
{
    // The accounts that are being changed now, each with the changes that wait for it.
    readonly Dictionary<string, Queue<Waiting>> _accounts = [];
    readonly BlockingCollection<Work> _ready = [];
    bool _isClosed;

    /// <summary>Changes that can be made now. After each one, <see cref="End"/> must be called.</summary>
    public IEnumerable<Work> Ready => _ready.GetConsumingEnumerable();

    public void Add(Work work)
    {
        lock (_accounts)
        {
            ObjectDisposedException.ThrowIf(_isClosed, this);
            var waiting = new Waiting(work);
            foreach (string account in work.Accounts)
            {
                if (_accounts.TryAdd(account, new()))
                    continue;
                _accounts[account].Enqueue(waiting);
                waiting.Missing++;
            }
            if (waiting.Missing == 0)
                _ready.Add(work);
        }
    }

    public void End(Work work)
    {
        lock (_accounts)
        {
            foreach (string account in work.Accounts)
            {
                if (!_accounts[account].TryDequeue(out Waiting? next))
                {
                    _accounts.Remove(account);
                    continue;
                }
                next.Missing--;
                if (next.Missing == 0)
                    _ready.Add(next.Work);
            }
            CompleteIfDone();
        }
    }

    /// <summary>Accepts no more changes. Those that are waiting are still made.</summary>
    public void Close()
    {
        lock (_accounts)
        {
            _isClosed = true;
            CompleteIfDone();
        }
    }

    public void Dispose() => _ready.Dispose();

    void CompleteIfDone()
    {
        if (_isClosed && _accounts.Count == 0)
            _ready.CompleteAdding();
    }

    sealed class Waiting(Work work)
    {
        public Work Work => work;

        /// <summary>How many of its accounts are still being changed by others.</summary>
        public int Missing;
    }
}
