/// <summary>
/// How a guide through a stage ended. Only <see cref="Completed"/> and <see cref="Skipped"/> are stored.
/// </summary>
public enum StageGuideOutcome
{
    None = 0,
    Completed = 1,
    Skipped = 2,
    Interrupted = 3,
}
