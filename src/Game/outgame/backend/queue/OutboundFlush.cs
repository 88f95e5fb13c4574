using Engine;
using OutGame.Auth;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Sends the items of the queue in their order, one after the other. The result decides what becomes of an item: it is
/// done, it waits for its next try, or it is given up. What it says is a matter of its <see cref="Message"/>.
/// </summary>
public sealed class OutboundFlush
{
    const int MostTries = 10,
        SilenceMilliseconds = 30_000,
        AppCheckMilliseconds = 8000,
        LongestPauseMilliseconds = 60_000,
        MostSilences = 5;

    /// <summary>
    /// How long an item waits after its first failure, its second and so on, from place 1 on. Place 0 is the shortest
    /// pause after <see cref="ExecuteResult.Failed"/>.
    /// </summary>
    static readonly IReadOnlyList<int> _pauseMilliseconds = [1000, 2000, 4000, 8000, 30_000, LongestPauseMilliseconds];

    readonly OutboundQueue _queue = Game.Own<OutboundQueue>();
    readonly ServerConnection _connection = Game.Of<ServerConnection>();
    bool _isAskedAgain;

    /// <summary>The last item that got no reply.</summary>
    QueueItem? _unanswered;

    /// <summary>How many answers the server had given by then, to any request.</summary>
    long _answersBefore;

    /// <summary>How often that item got no reply while other requests did.</summary>
    int _silences;

    /// <summary>The account whose items wait because the server doubts this program, and until when.</summary>
    (string Uid, TimeSpan Until) _appCheck = ("", TimeSpan.Zero);

    public bool IsRunning { get; private set; }

    public bool IsPausedForAppCheck(string uid) =>
        uid == _appCheck.Uid && Game.Current.Clock.SinceStart < _appCheck.Until;

    /// <summary>
    /// Whether the item may be sent now. That is also so if it seems to have longer to wait than the longest pause,
    /// because then the device's clock was set back.
    /// </summary>
    public static bool IsDue(QueueItem item) =>
        item.nextAttemptUnixMs - NowUnixMs() is <= 0 or > LongestPauseMilliseconds;

    // Asked again and again during play, where choosing from an empty queue would leave a list as garbage each time.
    public bool HasDue(string uid) => !IsRunning && !_queue.IsEmpty && Choose(uid).Count > 0;

    public async Task Run(string? uid, CancellationToken ct)
    {
        _isAskedAgain = true;
        if (IsRunning)
            return;
        IsRunning = true;
        try
        {
            while (_isAskedAgain && !ct.IsCancellationRequested)
            {
                _isAskedAgain = false;
                await _queue.PersistNew().WaitAsync(ct);
                await Send(Choose(uid), ct);
            }
        }
        finally
        {
            IsRunning = false;
        }
    }

    /// <summary>
    /// The items that can be sent now. A payment for a run that has to wait holds back all items after it, because they
    /// may belong to that run.
    /// </summary>
    List<QueueItem> Choose(string? uid)
    {
        var ready = new List<QueueItem>();
        if (string.IsNullOrEmpty(uid) || IsPausedForAppCheck(uid) || IsLineCut(uid))
            return ready;
        bool isClearUntold = false;
        foreach (QueueItem item in _queue.Kept)
        {
            if (item.uid != uid || item.retrySuspended)
                continue;
            Message message = Messages.Of(item);
            // A payment waits until the server knows of the clear before it, since only that unlocks the next stage.
            if (message.BeginsRun && isClearUntold)
                break;
            isClearUntold |= message.OpensStage;
            if (item == _unanswered || IsDue(item))
                ready.Add(item);
            else if (message.BeginsRun)
                break;
        }
        return ready;
    }

    /// <summary>
    /// Whether the network seems to be down: an item got no reply and waits for its next try, and the server hasn't
    /// answered any other request since.
    /// </summary>
    bool IsLineCut(string uid) =>
        _unanswered is { } item
        && item.uid == uid
        && _queue.Has(item)
        && !IsDue(item)
        && _connection.Answers == _answersBefore;

    async Task Send(List<QueueItem> ready, CancellationToken ct)
    {
        foreach (QueueItem item in ready)
        {
            if (ct.IsCancellationRequested)
                return;
            // The item was removed while the ones before it were being sent.
            if (!_queue.Has(item))
                continue;
            Message message = Messages.Of(item);
            ExecuteResult result = await OutboundCall.Send(item, ct);
            bool isGivenUp = Settle(item, result);
            if (isGivenUp)
                await message.Undo(item);
            // The payment of the next run may have waited for this clear, so look again.
            if (message.OpensStage && !_queue.Has(item))
                _isAskedAgain = true;

            bool isNetworkDown = result == ExecuteResult.NoReply && !CountSilence(item);
            bool isRunUnpaid = message.BeginsRun && result != ExecuteResult.Success;
            bool mustAllWait = result is ExecuteResult.Deferred or ExecuteResult.AppCheckDeferred;
            if (isNetworkDown || isRunUnpaid || mustAllWait)
                return;
        }
    }

    /// <summary>Removes the item, sets the time of its next try, or gives it up.</summary>
    /// <returns>Whether it was given up.</returns>
    bool Settle(QueueItem item, ExecuteResult result)
    {
        switch (result)
        {
            case ExecuteResult.Success:
                _queue.Remove(one => one == item);
                break;
            case ExecuteResult.Deferred:
                break;
            case ExecuteResult.AppCheckDeferred:
                _appCheck = (item.uid, Game.Current.Clock.SinceStart + TimeSpan.FromMilliseconds(AppCheckMilliseconds));
                Wait(item, AppCheckMilliseconds);
                break;
            // These don't count as failures of the item, so it is never given up for them.
            case ExecuteResult.NoReply or ExecuteResult.NotSent:
                Wait(item, SilenceMilliseconds);
                break;
            // Nor does this. The longer the item has waited already, the longer the next pause.
            case ExecuteResult.Failed:
                long half = (NowUnixMs() - item.createdAtUnixMs) / 2;
                Wait(item, (int)Math.Clamp(half, _pauseMilliseconds[0], LongestPauseMilliseconds));
                break;
            case ExecuteResult.RetainedRejection:
                item.retrySuspended = true;
                _queue.Update(item);
                Log.Warning($"[queue] {item.type} was refused ({item.lastError}) and is kept");
                break;
            case ExecuteResult.Rejected or ExecuteResult.DeadLetter:
                GiveUp(item, "the server refuses it for good");
                return true;
            case ExecuteResult.Retry:
                item.retryCount = Math.Min(item.retryCount + 1, MostTries);
                if (item.retryCount == MostTries && !Messages.Of(item).IsNeverGivenUp)
                {
                    GiveUp(item, $"it failed {MostTries} times; the last reason: {item.Failure}");
                    return true;
                }
                Wait(item, _pauseMilliseconds[Math.Min(item.retryCount, _pauseMilliseconds.Count - 1)]);
                break;
        }
        return false;
    }

    void Wait(QueueItem item, int milliseconds)
    {
        item.nextAttemptUnixMs = NowUnixMs() + milliseconds;
        _queue.Update(item);
        Log.Warning(
            $"[queue] {item.type} {ShortKey(item.idempotencyKey)} waits {milliseconds} ms, after {item.retryCount} "
                + "failures"
        );
    }

    void GiveUp(QueueItem item, string why)
    {
        string message = $"[queue] {item.type} {ShortKey(item.idempotencyKey)} can't be delivered: {why}";
        // Nothing is lost if the game itself has removed the item while it was being sent.
        if (_queue.Has(item))
            Log.Error(message);
        else
            Log.Info(message);
        _queue.GiveUp(item);
    }

    /// <summary>
    /// Counts how often an item gets no reply although the server answers other requests. After several times in a row,
    /// the item itself must be the reason, and it no longer holds back the ones after it.
    /// </summary>
    /// <returns>True if that is so. False if the network may be down.</returns>
    bool CountSilence(QueueItem item)
    {
        _silences = item == _unanswered && _connection.Answers > _answersBefore ? _silences + 1 : 0;
        _unanswered = item;
        _answersBefore = _connection.Answers;
        if (_silences < MostSilences)
            return false;
        _unanswered = null;
        return true;
    }
}
