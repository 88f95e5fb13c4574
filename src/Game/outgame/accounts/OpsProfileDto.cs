namespace OutGame.Backend;

/// <summary>What the server's operators have decided about an account.</summary>
public sealed class OpsProfileDto
{
    public bool ok;
    public string? error;
    public string? playerId;
    public string? releaseChannel;
    public string? platform;
    public string? accountStatus;
    public long updatedAtUtc;
    public string? updatedBy;
    public long expiresAtUtc;
    public bool isExpired;
}
