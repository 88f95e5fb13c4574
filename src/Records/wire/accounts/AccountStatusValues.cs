/// <summary>Whether an account may play.</summary>
public static class AccountStatusValues
{
    /// <summary>
    /// AccountStatusGetResponse.status carries one of these exact strings, so renaming one changes
    /// what both sides compare.
    /// </summary>
    public const string Normal = "normal",
        Banned = "banned",
        Suspended = "suspended",
        DeletionRequested = "deletion_requested",
        Deleted = "deleted";
}
