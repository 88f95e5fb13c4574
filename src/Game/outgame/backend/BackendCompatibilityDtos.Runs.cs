/*
 * Holds the answers about runs, deaths, clears and tutorials as plain fields. ProgressResultDto
 * gives ok, error and etag to each type here except FactoryResetResultDto, and a derived type adds
 * only what its own answer tells. In a new object ok is false and error is null.
 */
namespace OutGame.Backend;

public static partial class BackendCompatibilityDtos
{
    /// <summary>What all answers about the player's progress tell.</summary>
    public abstract class ProgressResultDto
    {
        public bool ok;
        public string? error;
        public string? etag;
    }

    public sealed class CheckpointResultDto : ProgressResultDto
    {
        public int checkpointFloor;
        public string? serverRunId;
    }

    public sealed class ValidateContinueResultDto : ProgressResultDto
    {
        public string? serverRunId;
        public bool runInProgress;
        public int checkpointFloor;
    }

    public sealed class ConfirmRunClearResultDto : ProgressResultDto
    {
        public string? serverRunId;
        public int clearedStageIndex;
    }

    public sealed class RecordDeathResultDto : ProgressResultDto
    {
        public int deathCount;
    }

    public sealed class RecordClearResultDto : ProgressResultDto
    {
        public int clearCount;
    }

    public sealed class RecordChapterClearResultDto : ProgressResultDto
    {
        public int chapterClearCount;
        public int highestChapterCleared;
    }

    /// <summary>
    /// Adds no field, but unlike the abstract base it can be created, which
    /// FirebaseHttpClient.PostAsync demands of an answer's type.
    /// </summary>
    public sealed class SetTutorialDoneResultDto : ProgressResultDto;
    public sealed class SetCampTutorialDoneResultDto : ProgressResultDto;
    public sealed class SetDeathTutorialStartedResultDto : ProgressResultDto;
    public sealed class SetDeathTutorialDoneResultDto : ProgressResultDto;
    public sealed class SetCampWakeUpTutorialDoneResultDto : ProgressResultDto;
    public sealed class SetHeroPickUpTutorialDoneResultDto : ProgressResultDto;

    /// <summary>
    /// Stands outside ProgressResultDto, so it has no etag and can't be passed where that base is
    /// asked for.
    /// </summary>
    public sealed class FactoryResetResultDto
    {
        public bool ok;
        public string? error;
    }
}
