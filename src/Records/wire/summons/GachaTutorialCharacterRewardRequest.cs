/// <summary>Takes the fragments that the first steps promise.</summary>
public sealed class GachaTutorialCharacterRewardRequest
{
    public string idempotencyKey = "";
}
