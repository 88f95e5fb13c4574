using System.Security.Cryptography;
using System.Text;

namespace OutGame.Auth;

/// <summary>Makes a name for an account's files and settings that doesn't give its id away.</summary>
static class AccountMark
{
    public static string Of(string uid) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(uid)).AsSpan(0, 8));
}
