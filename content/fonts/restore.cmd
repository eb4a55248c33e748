@echo off
rem Fetches the game's fonts (Open Font License) from npm, once. Without them the game uses fonts of the machine.
setlocal
cd /d "%~dp0"
if exist noto-emoji-licence.txt exit /b 0
rem An earlier version has left all but the emoji. Without a connection nobody waits for those.
set patience=
if exist jua-licence.txt set patience=--fetch-retries=0 --fetch-timeout=5000
set fetch=npm ci --no-audit --no-fund --silent
rem What lies in npm's own store comes from there: npm would ask its registry for it, and wait.
call %fetch% --offline 2>nul
if errorlevel 1 call %fetch% --fetch-retry-mintimeout=1000 %patience% 2>nul
if errorlevel 1 (
    if not exist Jua_400Regular.ttf echo The game's own fonts are missing, and texts may not fit: they come by npm, which needs Node.js and a connection.
    exit /b 0
)
for %%f in (fredoka\600SemiBold nunito\800ExtraBold jua\400Regular noto-emoji\700Bold) do copy /y node_modules\@expo-google-fonts\%%f\*.ttf . >nul
for %%f in (fredoka nunito jua noto-emoji) do copy /y node_modules\@expo-google-fonts\%%f\LICENSE_FONT %%f-licence.txt >nul
rmdir /s /q node_modules
exit /b 0
