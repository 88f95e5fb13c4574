/// <summary>Cards of which an offer shows only one, as long as it can.</summary>
public sealed class KarmaCardGroup
{
    public string? groupId;
    public List<KarmaPositiveEffect> positives = [];
    public List<KarmaNegativeEffect> negatives = [];
}
