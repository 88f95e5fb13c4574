/// <summary>How strong astra has made the heroes.</summary>
public sealed class AstraGetStateResponse
{
    public int attackLevel;
    public int hpLevel;
    public int starSeedBalance;

    /// <summary>False for an account that has no astra on the server yet.</summary>
    public bool initialized;
}
