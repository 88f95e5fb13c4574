namespace OutGame.Backend;

/// <summary>A save as the server would keep it.</summary>
public sealed class SnapshotDto
{
    public string? json;
    public string? etag;
    public string? updatedAtUtc;
}
