/// <summary>A room could not be built, so the run can't go on.</summary>
public sealed class RunAbortRoomInstantiateFailureRequest
{
    public string runId = "";
    public int currentFloor;
    public int nextFloor;

    /// <summary>A value of <see cref="StageType"/>.</summary>
    public int stageType;
    public string reason = "";
    public string idempotencyKey = "";
}

public sealed class RunAbortRoomInstantiateFailureResponse
{
    public bool ok;
    public string error = "";
    public string serverRunId = "";
    public bool runAborted;
    public bool refundMailCreated;
    public string mailId = "";
    public int refundedSatiety;
    public int satiety;
    public int maxSatiety;
    public string etag = "";
    public bool idempotent;
}
