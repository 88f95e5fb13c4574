/// <summary>Counts a cleared stage.</summary>
public sealed class RunRecordClearRequest
{
    public string runId = "";
    public int stageIndex;
    /// <summary>
    /// Has to stay the same when this clear is sent again, or it may count twice.
    /// </summary>
    public string idempotencyKey = "";
}

public sealed class RunRecordClearResponse
{
    public bool ok;
    public int clearCount;
    public string etag = "";
    public bool idempotent;
}
