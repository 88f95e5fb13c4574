using Engine;

namespace OutGame.Ads;

/// <summary>Asks for advertisements, with some patience. An advertisement that comes too late is thrown away.</summary>
static class AdLoads
{
    public const float PatienceSeconds = 12;
    public const string TimedOut = "load_timeout";

    /// <returns>One that can be shown, or why there is none.</returns>
    public static async Task<(IFullScreenAd? Ad, string Problem)> Load(IAdNetwork network, AdRequest request)
    {
        // The answer and the end of patience may come on any thread; only the first of them counts.
        var answer = new TaskCompletionSource<(IFullScreenAd? Ad, string Problem)>(
            TaskCreationOptions.RunContinuationsAsynchronously
        );
        await using ITimer patience = Game.Current.Clock.CreateTimer(
            _ => answer.TrySetResult((null, TimedOut)),
            null,
            TimeSpan.FromSeconds(PatienceSeconds),
            Timeout.InfiniteTimeSpan
        );
        IFullScreenAd? first = null;
        try
        {
            network.Load(request, (ad, problem) =>
            {
                // A network may bring the same advertisement twice. The second time, it was there before.
                if (ad is not null && Interlocked.CompareExchange(ref first, ad, null) == ad)
                    return;
                if (ad is null || problem is not null)
                {
                    answer.TrySetResult((null, problem ?? "ad_null"));
                    Destroy(ad);
                }
                else if (!answer.TrySetResult((ad, "")))
                    Destroy(ad);
            });
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            answer.TrySetResult((null, problem.Message));
        }
        (IFullScreenAd? Ad, string Problem) told = await answer.Task;
        if (told.Ad is not { } loaded || CanShow(loaded))
            return told;
        Destroy(loaded);
        return (null, "cannot_show");
    }

    /// <summary>An advertisement that can't say so is tried.</summary>
    public static bool CanShow(IFullScreenAd ad)
    {
        try
        {
            return ad.CanShow;
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Warning($"[ads] an advertisement can't say whether it can be shown: {problem.Message}");
            return true;
        }
    }

    public static void Destroy(IFullScreenAd? ad)
    {
        try
        {
            ad?.Destroy();
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Warning($"[ads] an advertisement could not be thrown away: {problem.Message}");
        }
    }
}
