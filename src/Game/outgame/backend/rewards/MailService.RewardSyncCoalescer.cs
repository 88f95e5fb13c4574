using Engine;

public static partial class MailService
{
    /// <summary>
    /// Work that many callers ask for, such as reading rewards. A request while it runs is only served by the next run,
    /// which all requests since then share. When another account plays, its requests don't wait for the old run. It has
    /// the name of its first user, since others know it by that.
    /// </summary>
    /// <param name="run">
    /// The work. It is told whether to run silently, without showing the player that it loads, and for which account.
    /// </param>
    public sealed class RewardSyncCoalescer(Func<bool, int, Task> run, Func<int> currentGeneration)
    {
        Loop? _active;

        /// <returns>
        /// True once the work was done, even if it has failed. False if another account began to play before that.
        /// </returns>
        public Task<bool> RequestAsync(bool silent)
        {
            int generation = currentGeneration();
            if (_active is not { } loop || loop.Generation != generation)
            {
                _active = loop = new(generation);
                var first = new TaskCompletionSource<bool>();
                RunAsync(loop, silent, first).Watch("reading rewards");
                return first.Task;
            }
            loop.IsSilent = loop.FollowUp is null ? silent : loop.IsSilent && silent;
            return (loop.FollowUp ??= new()).Task;
        }

        async Task RunAsync(Loop loop, bool silent, TaskCompletionSource<bool> asked)
        {
            while (true)
            {
                try
                {
                    await run(silent, loop.Generation);
                }
                catch (Exception problem)
                {
                    Log.Warning($"[MailService] reward sync failed: {problem.GetType().Name}: {problem.Message}");
                }
                asked.SetResult(true);
                TaskCompletionSource<bool>? next = loop.FollowUp;
                loop.FollowUp = null;
                if (next is null || currentGeneration() != loop.Generation)
                {
                    if (_active == loop)
                        _active = null;
                    next?.SetResult(false);
                    return;
                }
                asked = next;
                silent = loop.IsSilent;
            }
        }

        sealed class Loop(int generation)
        {
            public int Generation => generation;

            /// <summary>Completed by the next run, for all who have asked during this one.</summary>
            public TaskCompletionSource<bool>? FollowUp { get; set; }
            public bool IsSilent { get; set; }
        }
    }
}
