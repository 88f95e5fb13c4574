/// <summary>The newest save of a device, for the others of its player.</summary>
public sealed class SavePutCopyRequest
{
    public SaveCopyMark mark = new();

    /// <summary>The save's text, as <see cref="PackedText"/> makes it.</summary>
    public string packed = "";
}

public sealed class SavePutCopyResponse
{
    public const string NotSeen = "ERR_COPY_NOT_SEEN";

    public bool ok;

    /// <summary><see cref="NotSeen"/> when another device has played on meanwhile: its save comes first.</summary>
    public string error = "";
}
