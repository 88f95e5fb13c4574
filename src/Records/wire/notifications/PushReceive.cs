/// <summary>What has happened since this device asked last.</summary>
public sealed class PushReceiveRequest
{
    public string deviceId = "";

    /// <summary>What its player wants to hear of. Without any he is told nothing in words.</summary>
    public List<string> topics = [];

    /// <summary>Of the last message that has arrived here; 0 after a start.</summary>
    public long lastId;
}

public sealed class PushReceiveResponse
{
    public List<PushMessage> messages = [];
}

public sealed class PushMessage
{
    public long id;
    public Dictionary<string, string> data = [];
}
