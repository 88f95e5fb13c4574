/// <summary>What an account gets for checkpoints that once paid too little.</summary>
public sealed class RunClaimClassicCheckpointCompensationResponse
{
    public bool ok;
    public bool enabled;
    public string status = "";
    public int compensationVersion;
    public int compensationAmount;
    public string mailId = "";
    public List<string>? addedMailIds;
    public List<SaveSnapshotClassicCheckpointClaimEntry>? checkpointClaims;
}
