using System.Security.Cryptography;
using System.Text;

/// <summary>Names a gift to the account, so that it is given once, however often the server is told.</summary>
public static class GrantKey
{
    const string Start = "igl:";
    const int Longest = 128, Bytes = 16;

    /// <summary>The same for the same name. A name that the server would refuse is made into one that it takes; without any, each gift is another.</summary>
    public static string Of(string? name)
    {
        string key = name?.Trim() ?? "";
        if (key.Length == 0) return Start + Guid.NewGuid().ToString("N");
        if (key.Length <= Longest && key.All(static letter => char.IsLetterOrDigit(letter) || letter is '-' or '.' or ':' or '_')) return key;
        return Start + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(key)).AsSpan(0, Bytes));
    }
}
