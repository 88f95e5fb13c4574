/*
 * Runs one delivery try and returns the result by which the flush removes an item, lets it wait or
 * gives it up. Send compares the accounts, marks the item as sent and leaves the call itself to
 * the item's Message. A refusal by the server goes through Judge, other failures through Fail, and
 * both leave the reason in item.Failure for the log.
 */
using Engine;
using OutGame.Auth;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>Sends one message of the queue, and turns all failures into a result.</summary>
static class OutboundCall
{
    /// <exception cref="OperationCanceledException">
    /// The call was cancelled. The server may have counted the message, so it must be sent again.
    /// </exception>
    public static async Task<ExecuteResult> Send(QueueItem item, CancellationToken ct)
    {
        string uid = AuthRuntimeContext.Uid;
        if (item.uid != uid)
        {
            Log.Warning($"[queue] a message of {UidSuffix(item.uid)} waits, since {UidSuffix(uid)} plays");
            return ExecuteResult.Deferred;
        }
        // A Message can return Retry without a reason, and then the text of an earlier try must
        // not be logged for this one.
        item.Failure = "unknown";
        UntoldChanges.MarkSent(item);
        try
        {
            return await Messages.Of(item).Send(item, ct);
        }
        catch (BackendApiException refusal)
        {
            return Judge(item, refusal);
        }
        catch (OperationCanceledException) when (ct.IsCancellationRequested)
        {
            throw;
        }
        catch (BackendCallException problem) when (!problem.IsAnswered)
        {
            // NoReply doesn't raise retryCount. A BackendCallException that was answered falls
            // through to Retry below, which does.
            return Fail(item, problem, ExecuteResult.NoReply);
        }
        // Trying again won't help: the same text couldn't be read next time either.
        catch (WireJsonException problem)
        {
            return Fail(item, problem, ExecuteResult.DeadLetter);
        }
        catch (Exception problem)
        {
            return Fail(item, problem, ExecuteResult.Retry);
        }
    }

    static ExecuteResult Judge(QueueItem item, BackendApiException refusal)
    {
        // This code is decided before the Message is asked, and it makes the whole account pause,
        // not just this item.
        ExecuteResult result =
            refusal.Code == "APP_CHECK_REQUIRED"
                ? ExecuteResult.AppCheckDeferred
                : Messages.Of(item).Judge(item, refusal);
        // Unlike Failure, lastError is stored, so it goes with the item into the dead letter file.
        if (result == ExecuteResult.Rejected)
            item.lastError = refusal.Code;
        item.Failure = refusal.ExactCode;
        Log.Warning(
            $"[queue] {item.type} {ShortKey(item.idempotencyKey)} refused, {result}: code={refusal.Code} "
                + $"detail={refusal.DetailCode} status={refusal.HttpStatus} message={refusal.Message} "
                + $"raw={BeginningOf(refusal.RawBody)}"
        );
        return result;
    }

    static ExecuteResult Fail(QueueItem item, Exception problem, ExecuteResult result)
    {
        item.Failure = $"{problem.GetType().Name}: {problem.Message}";
        Log.Warning($"[queue] {item.type} has failed: {item.Failure}");
        return result;
    }

    static string BeginningOf(string raw)
    {
        const int Longest = 240;
        string line = raw.Replace('\r', ' ').Replace('\n', ' ');
        return line.Length > Longest ? line[..Longest] + "..." : line;
    }
}
