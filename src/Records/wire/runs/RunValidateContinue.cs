/// <summary>Asks whether a run may go on.</summary>
public sealed class RunValidateContinueRequest
{
    public string runId = "";
}

public sealed class RunValidateContinueResponse
{
    public bool ok;
    public string error = "";
    public string serverRunId = "";
    public bool runInProgress;
    public int checkpointFloor;
    public string etag = "";
}
