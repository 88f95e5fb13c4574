using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// All that the login signs and encrypts with. It lies with the accounts: every host knows it, and no restart makes
/// what was given worthless.
/// </summary>
sealed class LoginKeys(byte[] signing)
{
    public static async Task<LoginKeys> Load(IAccountStore store)
    {
        const string Name = "loginKey";
        string key = await store.Change(IAccountStore.ServerItself, entries =>
        {
            if (entries.Find(Name) is { } known)
                return known;
            using var made = ECDsa.Create(ECCurve.NamedCurves.nistP256);
            string text = Convert.ToHexString(made.ExportPkcs8PrivateKey());
            entries.Put(Name, text);
            return text;
        });
        return new(Convert.FromHexString(key));
    }

    public ECDsa Signing()
    {
        var key = ECDsa.Create();
        key.ImportPkcs8PrivateKey(signing, out _);
        return key;
    }

    /// <param name="purpose">A secret for one purpose is worthless for any other.</param>
    public byte[] Secret(string purpose) =>
        HKDF.DeriveKey(HashAlgorithmName.SHA256, signing, 32, info: Encoding.UTF8.GetBytes(purpose));
}
