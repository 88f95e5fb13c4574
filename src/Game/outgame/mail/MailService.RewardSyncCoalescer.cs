using Engine;

public static partial class MailService
{
    /// <summary>
    /// Many ask for the same, and it is done once for those who asked before it began and once more for all who asked
    /// since. Nobody is served with what was read for another account.
    /// </summary>
    /// <param name="run">Told whether the player may notice it, and for which account it is.</param>
    public sealed class RewardSyncCoalescer(Func<bool, int, Task> run, Func<int> currentGeneration)
    {
        Loop? _active;

        /// <returns>
        /// False when another account plays before its turn has come. A run that fails is done all the same.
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

            /// <summary>The answer for those who asked while it ran.</summary>
            public TaskCompletionSource<bool>? FollowUp { get; set; }
            public bool IsSilent { get; set; }
        }
    }
}
