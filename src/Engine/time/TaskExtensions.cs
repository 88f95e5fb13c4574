namespace Engine;

public static class TaskExtensions
{
    /// <summary>For a task that nobody awaits: its failure reaches the log, not the void.</summary>
    public static void Watch(this Task task, string name) => _ = Report(task, name);

    static async Task Report(Task task, string name)
    {
        try
        {
            await task;
        }
        catch (OperationCanceledException) { }
        catch (Exception problem)
        {
            Log.Error($"[task] {name} failed", problem);
        }
    }
}
