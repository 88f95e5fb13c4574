/// <summary>The policy in force now. Nobody sends one yet, so it switches nothing off.</summary>
public static partial class RunContentPolicyRuntimeService
{
    public static RunContentPolicySnapshot GetCurrentSnapshot() => RunContentPolicySnapshot.EmbeddedEmpty;
    public static bool IsBlessDisabled(int itemId) => GetCurrentSnapshot().IsBlessDisabled(itemId);
    public static RunContentPolicyDto CloneCurrentDto() => GetCurrentSnapshot().ToDto();
}
