/// <summary>What the server has switched off, pinned for a whole run.</summary>
public sealed class RunContentPolicyDto
{
    public int schemaVersion;
    public string? revision;
    public int[]? disabledBlessItemIds;
    public string[]? disabledKarmaPositiveEffectIds;
    public string[]? disabledKarmaNegativeEffectIds;
}
