/*
 * Builds a text of the form name(address) from the machine's full name and the first address that
 * DNS lists for it.
 */
using System.Net;

namespace Varnolo.Debug.Tools;

/// <summary>Members of <see cref="DebugScreenNetworkInfo"/> that the game doesn't use.</summary>
internal static class DebugScreenNetworkInfoExtensions
{
    extension(DebugScreenNetworkInfo)
    {
        public static string GetHostString()
        {
            try
            {
                return $"{DebugScreenNetworkInfo.GetLocalhostFqdn()}({Dns.GetHostAddresses(Dns.GetHostName())[0]})";
            }
            catch (Exception)
            {
                // An empty address list also leads here, because index 0 then throws.
                return $"{DebugScreenNetworkInfo.GetLocalhostFqdn()}({IPAddress.Loopback})";
            }
        }
    }
}
