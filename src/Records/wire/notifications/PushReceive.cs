/// <summary>What has happened since this device asked last.</summary>
public sealed class PushReceiveRequest
{
    public string deviceId = "";

    /// <summary>What the player wants to hear of. Without any, he gets no messages that are shown.</summary>
    public List<string> topics = [];

    /// <summary>The id of the last message that has arrived here; 0 after a start.</summary>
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
