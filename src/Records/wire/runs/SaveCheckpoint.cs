/// <summary>The run has reached another floor.</summary>
public sealed class SaveCheckpointRequest
{
    public string runId = "";
    public int nextFloor;
    public int stageIndex = -1;

    /// <summary>A value of <see cref="StageType"/>.</summary>
    public int stageType;
    public int survivedFloor1Based;
}

public sealed class SaveCheckpointResponse
{
    public bool ok;
    public string error = "";
    public int checkpointFloor;
    public string serverRunId = "";
    public string etag = "";
}
