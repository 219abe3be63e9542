using System.Diagnostics;
using System.Runtime.ExceptionServices;

namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    public static class ExceptionUtilities
    {
        /// <summary>Sets the stack trace of an exception that hasn't been thrown yet to one that was captured earlier.</summary>
        public static Exception SetStackTrace(Exception error, StackTrace stackTrace)
        {
            var text = stackTrace.ToString();
            Log.Info(text);
            return ExceptionDispatchInfo.SetRemoteStackTrace(error, text);
        }
    }
}
