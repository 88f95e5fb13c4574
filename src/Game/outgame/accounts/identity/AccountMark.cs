using System.Security.Cryptography;
using System.Text;

namespace OutGame.Auth;

/// <summary>Tells accounts apart in the names of files and settings, which must not say whose they are.</summary>
static class AccountMark
{
    public static string Of(string uid) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(uid)).AsSpan(0, 8));
}
