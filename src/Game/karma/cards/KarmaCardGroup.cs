/// <summary>All grades of one kind of card. An offer shows only one of them, as long as it can.</summary>
public sealed class KarmaCardGroup
{
    public string? groupId;
    public List<KarmaPositiveEffect> positives = [];
    public List<KarmaNegativeEffect> negatives = [];
}
